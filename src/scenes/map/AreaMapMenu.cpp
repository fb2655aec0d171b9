/*
 * Keeps a stack of the menus open on a map and draws the top one as a strip. begin() has to come
 * first, since the other steps read the last level. Opening, closing and goTo() change only the
 * stack; show() must follow for the change to be seen. The strip reports by index what was moved
 * to, chosen or ended, and these indices are looked up in the top level before the listener hears
 * of them.
 */
#include "scenes/map/AreaMapMenu.h"

#include <algorithm>
#include <utility>

#include "db/models/master/event/MstEventModel.h"
#include "engine/Sprite.h"
#include "scenes/map/MapIcon.h"
#include "text/colosseum.h"
#include "ui/layout/area_map.h"
#include "ui/scene/MapGoal.h"
#include "ui/util/NodeTree.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/TapAction.h"

using namespace rzlayout::area_map;
using Kind = MapEntry::Kind;

namespace {

struct OpenFolders {
    bool folder = false;
    bool group = false;
};
// Shared by all menus and not bound to one object, so it outlasts the screen; goTo() with a quest
// reads it to open the same menus again.
OpenFolders s_open;

// What is new comes into the frame first; of champions the first in their order.
size_t findNew(const std::vector<MapEntry>& entries) {
    // False sorts before true, so a new entry with sequence 7 comes before an old one with
    // sequence 1. Among equals the first wins, and an empty list gives 0.
    const auto found = std::ranges::min_element(
        entries, {}, [](const MapEntry& entry) { return std::pair(!entry.isNew, entry.sequence); });
    return static_cast<size_t>(found - entries.begin());
}

// The next fight of a champion, and what is new elsewhere; the last one when there is none.
size_t findNext(const std::vector<MapEntry>& entries, Kind opened) {
    const auto next = std::ranges::find_if(entries, [opened](const MapEntry& entry) {
        return opened == Kind::Champion ? !entry.isClear : entry.isNew;
    });
    const auto index = static_cast<size_t>(next - entries.begin());
    // If none of four entries fits, the index is 4 and the result 3. An empty list gives 0, which
    // is no valid index.
    return next == entries.end() && index > 0 ? index - 1 : index;
}

void addPictures(engine::Node& parent, std::initializer_list<const rzlayout::Layout*> layouts) {
    for (const rzlayout::Layout* const layout : layouts) {
        parent.addChild(UtilityForLayout::createSpriteFromRZLayout(*layout));
    }
}

}  // namespace

void AreaMapMenu::arrive(const MapGoal& goal) {
    if (goal.isWayBack()) {
        // On the way back a folder can only be added to what was open; the group stays as it was.
        s_open.folder |= goal.isQuestFolderOpen;
    } else {
        // An event that a text names is looked for in its group.
        s_open = {
            .folder = goal.isQuestFolderOpen,
            .group = goal.isEventGroupOpen ||
                     (goal.eventId > 0 && MstEventModel::getEventGroupId(goal.eventId) != -1)};
    }
}

bool AreaMapMenu::isFolderOpen() {
    return s_open.folder;
}

void AreaMapMenu::forgetOpened() {
    s_open = {};
}

// ---- what is open ----

void AreaMapMenu::begin(std::string title, std::vector<MapEntry> entries) {
    // This has to be found before the entries are moved into the level.
    const size_t current = findNew(entries);
    m_levels.clear();
    m_levels.push_back(
        {.title = std::move(title), .entries = std::move(entries), .current = current});
}

AreaMapMenu::Level AreaMapMenu::levelOf(const MapEntry& opened) {
    // "current" stays 0 here; open() and goTo() set it afterwards.
    return {.title = opened.kind == Kind::Champion
                         ? rzresource::colosseum::COLOSSEUM_FLOOR_SELECT_TITLE
                         : opened.title,
            .entries = opened.open(),
            .opened = opened.kind};
}

void AreaMapMenu::open(const MapEntry& entry) {
    (entry.kind == Kind::Group ? s_open.group : s_open.folder) = true;
    // The level is complete before it is pushed, because "entry" may lie in m_levels itself, whose
    // growth would move it.
    Level level = levelOf(entry);
    level.current = findNext(level.entries, entry.kind);
    m_levels.push_back(std::move(level));
}

void AreaMapMenu::close() {
    m_levels.pop_back();
    // Only a group can still be open beneath. With a folder inside a group, closing the folder
    // leaves the group marked, and closing the group clears both. The first menu must not be
    // closed, as the rest of the class needs a last level.
    s_open = {.group = isOpened()};
}

void AreaMapMenu::goTo(Kind kind) {
    Level& level = m_levels.back();
    const auto found = std::ranges::find(level.entries, kind, &MapEntry::kind);
    if (found != level.entries.end()) {
        level.current = static_cast<size_t>(found - level.entries.begin());
    }
}

// Goes down one menu in each round: it brings the entry that holds the quest into the frame, and
// enters it only if the player had that kind open. A single quest is never entered, which ends the
// loop. If nothing holds the quest, the frame stays where it was.
void AreaMapMenu::goTo(int questId) {
    while (true) {
        Level& level = m_levels.back();
        const auto found = std::ranges::find_if(
            level.entries, [questId](const MapEntry& entry) { return entry.holds(questId); });
        if (found == level.entries.end()) {
            return;
        }
        level.current = static_cast<size_t>(found - level.entries.begin());
        const bool wasOpen =
            found->kind == Kind::Group ? s_open.group : found->kind != Kind::Quest && s_open.folder;
        if (!wasOpen) {
            return;
        }
        // Pushing may move the levels, so "level" and "found" are no longer valid after this and
        // are looked up anew in the next round.
        m_levels.push_back(levelOf(*found));
    }
}

// ---- what is seen ----

void AreaMapMenu::hide() {
    if (SelectionStrip* const strip = std::exchange(m_strip, nullptr)) {
        // Fewer levels than were last shown means that a menu was closed, and its strip slides
        // away. After opening one, or when the same menu is drawn again, the old strip goes at
        // once.
        m_levels.size() < m_shownLevels ? strip->leaveForGood() : strip->removeFromParent();
    }
    m_shownLevels = m_levels.size();
}

void AreaMapMenu::show(engine::Node& parent, int depth, bool isBelowTabs) {
    constexpr float kBelowTabs = 15;
    hide();
    const Level& level = m_levels.back();
    const float lower = isBelowTabs ? kBelowTabs : 0;
    // "chosen" gets a copy of the entry, since the listener may open or close a menu in answer,
    // and that would move or destroy the stored one.
    m_strip = SelectionStrip::create(
        draw(level), level.current,
        {.moved = [this](size_t index) { move(index); },
         .chosen =
             [this](size_t index) { m_listener.chosen(MapEntry(m_levels.back().entries[index])); },
         .ended = [this](size_t index) { removeEnded(index); },
         .emptied = m_listener.emptied},
        {.picture = isBelowTabs ? COMMON_BASE_SELECT_BG_2 : SELECT_BG,
         .lower = lower,
         .behind = createBehind(lower),
         .before = createBackButton()});
    parent.addChild(m_strip, depth);
    // Tells the listener what is in the frame from the start, before the player has moved
    // anything. The level needs at least one entry by now.
    move(level.current);
}

std::vector<SelectionStrip::Entry> AreaMapMenu::draw(const Level& level) const {
    std::vector<SelectionStrip::Entry> drawn;
    for (const MapEntry& entry : level.entries) {
        // The functions hold copies of the entry, so they can be called after the level has
        // changed.
        drawn.push_back(
            {.createIcon = [entry] { return createMapIcon(entry); },
             .createPlate = [this, entry] { return createMapPlate(entry, m_listener.plates); },
             .endTime = entry.endTime});
    }
    return drawn;
}

void AreaMapMenu::move(size_t index) {
    Level& level = m_levels.back();
    // Set before the listener is told, so that chosenFirst() already gives the new entry when it
    // asks.
    level.current = index;
    m_listener.moved(level.entries[index]);
}

void AreaMapMenu::removeEnded(size_t index) {
    std::vector<MapEntry>& entries = m_levels.back().entries;
    // The strip's indices match the entries only as long as both lists lose the same one. After
    // that the strip's current index is read again, because the entries behind the removed one
    // have moved up.
    entries.erase(entries.begin() + static_cast<std::ptrdiff_t>(index));
    if (!entries.empty()) {
        move(m_strip->getCurrent());
    }
}

// The menu below, and what the icons of this one stand on. A champion's fights stand alone: beside
// them another champion would look like one more.
engine::Node* AreaMapMenu::createBehind(float lower) const {
    if (!isOpened() || m_levels.back().opened == Kind::Champion) {
        return nullptr;
    }
    // There are at least two levels here, as isOpened() was tested above. The shadow shows the
    // lower menu with the entry in its frame that was there when this one opened.
    const Level& below = m_levels[m_levels.size() - 2];
    engine::Node* const behind = engine::Node::create();
    behind->addChild(SelectionStrip::createShadow(draw(below), below.current));
    if (m_levels.back().opened == Kind::Folder) {
        addPictures(*behind, {&FOLDER_FRAME_BG, &FOLDER_FRAME_BASE});
    } else if (m_levels.back().opened == Kind::Group) {
        // The band itself stays where it is, whatever the strip does.
        engine::Node* const band =
            UtilityForLayout::createSpriteFromRZLayout(EVENT_GROUP_BG, {0, -lower});
        // With the strip 15 lower, the line is placed at a height of 5 instead of 20.
        UtilityForKorvel::addChildAt(band,
                                     UtilityForLayout::safeCreateForCCSprite("eventgroup_line.png"),
                                     {band->getContentSize().width / 2, 20 - lower});
        behind->addChild(band);
        addPictures(*behind, {&EVENT_GROUP_BACK_BUTTON_BG});
    }
    return behind;
}

engine::Node* AreaMapMenu::createBackButton() const {
    const Kind opened = m_levels.back().opened;
    // The first menu counts as opened from a quest, so it gets no button; neither do a champion's
    // fights.
    if (opened != Kind::Folder && opened != Kind::Group) {
        return nullptr;
    }
    constexpr int kBeforeStrip = -110;
    engine::Node* const button = engine::Node::create();
    if (opened == Kind::Folder) {
        addPictures(*button, {&FOLDER_FRAME_LEFT, &FOLDER_FRAME_RIGHT});
    }
    button->addChild(UtilityForLayout::createCCMenuFromRZLayout(
        opened == Kind::Folder ? FOLDER_BACK_BUTTON : EVENT_GROUP_BACK_BUTTON, m_listener.back, -1,
        kBeforeStrip));
    return button;
}
