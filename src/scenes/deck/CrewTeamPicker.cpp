/*
 * Fills a range of places in a draft crew from taps on a list of characters, and shows the result
 * in a strip. The box gets its callbacks in prepare(): mark() draws an icon's state and tap()
 * moves a character in or out. Whatever alters the draft ends in changed(), which rebuilds the
 * strip and has the box refresh its icons. Nothing is kept until leave() finds that the crew can
 * stand.
 */
#include "scenes/deck/CrewTeamPicker.h"

#include "engine/Sprite.h"
#include "scenes/deck/CrewParts.h"
#include "scenes/deck/CrewPopups.h"
#include "sound/SoundManager.h"
#include "ui/character/PlaceFaults.h"
#include "ui/character/RZCharacterIconSprite.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/util/UtilityForCharacter.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/TapAction.h"

// m_end is one past the last place: first 5 and count 5 give places 5 to 9. A count of 0 runs from
// "first" to the end of the draft, so the base class must have set m_draft by then.
CrewTeamPicker::CrewTeamPicker(const CrewVisit& visit, size_t page, int first, int count)
    : CrewBoxScene(visit, page),
      m_first(first),
      m_end(count ? first + count : m_draft->countPlaces()) {}

void CrewTeamPicker::initAppearance() {
    CrewBoxScene::initAppearance();
    m_strip = engine::Node::create();
    const CrewKind::Strip& strip = m_visit.kind->strip;
    if (strip.isLow) {
        getCommonMenu()->getFooter().setVisible(false);
        setInformationVisible(false);
    }
    m_strip->addChild(UtilityForLayout::createSpriteFromRZLayout(strip.ground));
    const auto addButton = [this](const rzlayout::Layout& button, std::function<void()> action) {
        m_strip->addChild(UtilityForLayout::createCCMenuFromRZLayout(button, std::move(action), -1,
                                                                     TouchPriority::LIST - 1));
    };
    addButton(strip.done, [this] { backButtonCallback(); });
    addButton(strip.clear, [this] { clear(); });
    m_members = engine::Node::create();
    m_strip->addChild(m_members);
    getBaseLayer()->addChild(m_strip, 1);
    // Comes last because it fills m_members, which has to exist by now.
    changed();
}

void CrewTeamPicker::prepare(BoxUse& use) {
    // The hook of the kind is optional and runs first, so the settings below win over whatever it
    // has put into the same fields.
    if (m_visit.kind->prepareBox) {
        m_visit.kind->prepareBox(m_visit, m_page, *m_draft, m_first, use);
    }
    use.isTall = m_visit.kind->strip.isLow;
    use.look = [this](RZCharacterIconSprite& icon) { mark(icon); };
    use.tap = [this](const Record& character) { tap(character); };
    use.menu = [this](bool isOpen) { m_strip->setVisible(!isOpen); };
}

// An empty place counts as id 0, so one loop serves both searches, and the lowest match wins. A
// fixed place that is empty isn't offered as free, since "isFixed" has to match too.
int CrewTeamPicker::findPlace(uint64_t userCharacterId, bool isFixed) const {
    for (int place = m_first; place < m_end; ++place) {
        const DeckCharacter& member = m_draft->at(place);
        if ((member ? member->userCharacterId : 0) == userCharacterId &&
            m_draft->isFixed(place) == isFixed) {
            return place;
        }
    }
    return -1;
}

void CrewTeamPicker::mark(RZCharacterIconSprite& icon) const {
    constexpr float kFull = 0.75f;
    const CharacterDataLite& character = *icon.getCharacter();
    // Icons are marked again after each change, so the traces of the previous state go first.
    icon.removeDecorations();
    const int empty = findPlace(0);
    icon.setMark(IconMark::Exclamation, false);
    if (findPlace(character.userCharacterId, true) >= 0) {
        icon.addMultiQuestCoopCaptainIcon(empty >= 0);
    } else if (const int place = findPlace(character.userCharacterId); place >= 0) {
        int number = 1;
        // Empty places before this one count as well, fixed ones don't. With place 0 fixed, place
        // 1 empty and the character at place 2, the number is 2, and it stays 2 when somebody
        // takes place 1.
        for (int before = m_first; before < place; ++before) {
            number += !m_draft->isFixed(before);
        }
        icon.selectedDeckCharacter(number, empty >= 0);
        icon.setMark(IconMark::Exclamation, m_draft->isBanned(place));
    } else if (empty < 0) {
        icon.blackOutWithPercentage(kFull);
    } else {
        // Judged for the first empty place, the same one that tap() would fill.
        PlaceFaults::mark(icon, m_draft->findFault(character, empty));
    }
}

void CrewTeamPicker::tap(const Record& character) {
    if (isBusy()) {
        return;
    }
    // The search for the character comes first, so a second tap takes him out even when the crew
    // is full. In a full crew a tap on anybody else does nothing.
    if (const int place = findPlace(character->userCharacterId); place >= 0) {
        m_draft->put(place, nullptr);
        changed();
    } else if (const int empty = findPlace(0); empty >= 0) {
        const PlaceFault fault = m_draft->findFault(*character, empty);
        fault == PlaceFault::None ? choose(*character, empty, [this] { changed(); })
                                  : refuse(*character, fault);
    }
}

void CrewTeamPicker::clear() {
    if (isBusy()) {
        return;
    }
    SoundManager::playTapSE();
    for (int place = m_first; place < m_end; ++place) {
        // Fixed members stay, and places that are already empty aren't written again.
        if (!m_draft->isFixed(place) && m_draft->at(place)) {
            m_draft->put(place, nullptr);
        }
    }
    changed();
}

void CrewTeamPicker::changed() {
    m_members->removeAllChildren();
    for (int place = m_first; place < m_end; ++place) {
        if (const DeckCharacter& member = m_draft->at(place); member && !m_draft->isFixed(place)) {
            // Cells of the strip count from 0 within this crew: with m_first 5, place 7 goes into
            // cell 2.
            const rzlayout::Layout& cell = m_visit.kind->getStripPlace(place - m_first);
            RZCharacterIconSprite* icon =
                UtilityForCharacter::createNormalCharacterIconSprite(*member, cell);
            icon->setPosition(cell.getCenterPoint());
            if (member->hasChildCharacters) {
                icon->addMultipleCharacterChildIcon();
            }
            icon->setMark(IconMark::Exclamation, m_draft->isBanned(place));
            m_members->addChild(icon);
        }
    }
    m_box->refreshIcons();
}

void CrewTeamPicker::leave() {
    // A refused crew leaves both the screen and the draft as they are, so the player can go on
    // filling it.
    if (!m_draft->canStand()) {
        CrewPopups::showNeeded(*this, m_visit.kind->needed);
        return;
    }
    m_draft->keep();
    popScene();
}
