/*
 * Builds the rows of the colosseum's timetable and of its champions' popup, and hands each to the
 * caller as a node without a parent. A row is a stretched picture on which words, icons and
 * buttons are placed from the lower left corner. Heights follow the content: more periods or a
 * longer description make a row taller, and what stands above is moved up by the same amount. A
 * hidden champion gets another picture in place of his face, both in a group's row and in the
 * popup.
 */
#include "scenes/colosseum/SchedulePlates.h"

#include "data/character/CharacterDataDetail.h"
#include "data/character/CharacterDataFactory.h"
#include "engine/NineSlice.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "text/RZLanguage.h"
#include "text/colosseum.h"
#include "ui/character/RZCharacterIconSprite.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/colosseum.h"
#include "ui/richtext/RZTextArea.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/util/InfoColumn.h"
#include "ui/util/NodeTree.h"
#include "ui/util/UtilityForCharacter.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/ListButtons.h"
#include "ui/widgets/RZMenuItemSprite.h"

using namespace rzlayout::colosseum;
using ColosseumTimetable::Champion;
using engine::Node;
using engine::Point;
using UtilityForKorvel::addChildAt;
using UtilityForLayout::safeCreateForCCSprite;
namespace text = rzresource::colosseum;

namespace {

// A plate that stretches between its edges.
Node* createPlate(const std::string& file, const engine::Size& size, const engine::Rect& center) {
    // The plate draws nothing itself. It carries the size that a list can read, and the picture is
    // its first child, so parts that are added later come after it.
    Node* plate = Node::create();
    plate->setContentSize(size);
    auto* picture = engine::NineSlice::create(file, {}, center);
    picture->setContentSize(size);
    addChildAt(plate, picture, {}, {});
    return plate;
}

// The layout's corner, from the lower left corner of a group's plate.
Point placeOf(const rzlayout::Layout& layout) {
    return layout.getRelativeCoordinateRect(COLOSSEUM_SCHEDULE_GROUP_POS.getPoint()).origin();
}

// A hidden champion gives null without a look at the master data, so neither his name nor his face
// can reach the screen. Callers have to test the result before they use it.
CharacterDataFactory::Detail findCharacter(const Champion& champion) {
    return champion.isHidden ? nullptr
                             : CharacterDataFactory::createCharacterDataFromMasterData(
                                   static_cast<int>(champion.characterId));
}

void addFace(Node* plate, const Champion& champion, const Point& place) {
    constexpr float kScale = 0.8125f;
    if (findCharacter(champion)) {
        Node* face =
            UtilityForCharacter::getWorldMapCharacterSprite(static_cast<int>(champion.characterId));
        face->setScale(kScale);
        addChildAt(plate, face, place, {});
    } else {
        addChildAt(plate, safeCreateForCCSprite("clce_icon_coverchara.png"), place, {});
    }
    // The signs share the face's corner and are added after it. A champion can carry both, and a
    // hidden one shows them as well.
    if (champion.isChaosOnly) {
        addChildAt(plate, safeCreateForCCSprite("clce_icon_kaos_only.png"), place, {});
    }
    if (champion.isNew) {
        addChildAt(plate, safeCreateForCCSprite("clce_icon_newchara.png"), place, {});
    }
}

// The first one stands in the middle. There is room for no more.
void addFaces(Node* plate, const std::vector<Champion>& champions, float raised) {
    constexpr float kDistance = 52;
    // Slots count from the left, 52 apart, in the order in which champions fill them. The first
    // champion takes slot 2, 104 to the right of the layout's place; the next ones stand at 52,
    // 156, 0 and 208, so a short list stays near the middle.
    constexpr int kSlots[] = {2, 1, 3, 0, 4};
    const Point first = placeOf(COLOSSEUM_SCHEDULE_GROUP_CHARACTER_1) + Point{0, raised};
    // From the sixth champion on, nobody gets a face here; createChampions() still names them all.
    for (size_t i = 0; i < std::min(champions.size(), std::size(kSlots)); ++i) {
        addFace(plate, champions[i], first + Point{kDistance * static_cast<float>(kSlots[i]), 0});
    }
}

Node* createChampion(const Champion& champion, bool hasLine) {
    constexpr engine::Size kSize{249, 50};
    // Name and note share this point, half way up the row. A name 191 wide ends at 246, just
    // inside the row's 249.
    constexpr Point kWords{55, kSize.height / 2};
    Node* row = Node::create();
    row->setContentSize(kSize);
    if (hasLine) {
        addChildAt(row, safeCreateForCCSprite("clce_pop_line.png"), {kSize.width / 2, 0});
    }
    const auto character = findCharacter(champion);
    Node* icon = character
                     ? UtilityForCharacter::createNormalCharacterIconSprite(character->characterId)
                     : static_cast<Node*>(safeCreateForCCSprite("character_none.png"));
    if (icon) {
        icon->setScale(0.75f);
        addChildAt(row, icon, {8, kSize.height / 2}, {0, 0.5f});
    }
    // A champion who is both new and for chaos only gets both texts with a space between them; one
    // who is neither keeps an empty note, which is not drawn.
    std::string note = champion.isNew ? std::string(text::COLOSSEUM_SCHEDULE_NEW_TEXT) : "";
    if (champion.isChaosOnly) {
        note += (note.empty() ? "" : " ") + std::string(text::COLOSSEUM_SCHEDULE_CHAOS_TEXT);
    }
    if (!note.empty()) {
        addChildAt(row, RZTextArea::createTextAreaAutoResizeHeight(note, 190, {}), kWords, {0, 0});
    }
    RZSlideText* name =
        RZSlideText::create(character ? character->name + " " + character->subName
                                      : std::string(text::COLOSSEUM_SCHEDULE_HIDDEN_TEXT),
                            {.width = 191, .height = 13, .pattern = FontCodes::FONT_PATTERN_12});
    name->startInnerScheduler();
    // With a note, the name hangs down from the middle of the row while the note stands on it.
    // Without one, the name is centred on that line.
    addChildAt(row, name, kWords, {0, note.empty() ? 0.5f : 1});
    return row;
}

}  // namespace

// Periods that are over are greyed.
Node* SchedulePlates::createPeriods(const ColosseumTimetable::Event& event) {
    constexpr float kLine = 16;
    constexpr float kDateWidth = 284;
    const auto count = static_cast<float>(event.periods.size());
    // Three periods make the plate 16 * 3 + 43 = 91 high. The part that stretches spans the full
    // width, which never changes, so only the height grows.
    Node* dates =
        createPlate("clce_date_bg.png", {kDateWidth, kLine * count + 43}, {0, 40, kDateWidth, 20});
    const bool isEnglish = RZLanguage::getCurrentLanguage() == RZLanguage::LANGUAGE_ENGLISH;
    // The rows run downwards from here. With three periods they lie at 53, 37 and 21, and the last
    // one is at 21 for any number of periods.
    float y = kLine * count + 5;
    for (const ColosseumTimetable::Period& period : event.periods) {
        RZLabelTTF* term = RZLabelTTF::createNormalFont(
            period.term, isEnglish ? FontCodes::FONT_PATTERN_12 : FontCodes::FONT_PATTERN_13);
        addChildAt(dates, term, {kDateWidth / 2, y});
        if (period.hasEnded) {
            term->setColor(RZLabelTTF::getColorFromPattern(FontCodes::FONT_COLOR_GREY));
            addChildAt(dates, safeCreateForCCSprite("clce_icon_end.png"),
                       {kDateWidth - COLOSSEUM_SCHEDULE_END_ICON.getPoint().x, y}, {0, 0.5f});
        }
        y -= kLine;
    }
    const float height = dates->getContentSize().height + kLine;
    Node* plate = createPlate("clce_bace_bg_01.png", {WIDTH, height}, {0, 13, WIDTH, 1});
    // 13 on the left leaves 13 on the right, as 13 + 284 + 13 is WIDTH.
    addChildAt(plate, dates, {13, 0}, {});
    if (!event.hasStarted) {
        // The sign sticks out over the plate's corner.
        addChildAt(plate, safeCreateForCCSprite("clce_icon_attention.png"), {-8, height + 3},
                   {0, 1});
    }
    return plate;
}

// A long description raises all that stands above it.
Node* SchedulePlates::createGroup(const ColosseumTimetable::Group& group,
                                  const std::function<void()>& showDetails, int buttonPriority) {
    const engine::Size size = COLOSSEUM_SCHEDULE_GROUP_POS.getRect().size();
    RZTextArea* description = RZTextArea::createTextAreaAutoResizeHeight(
        group.description, 253, {.pattern = FontCodes::FONT_PATTERN_12});
    // The text area is made even for an empty description, so its height is not used then and
    // nothing is raised.
    const float own = group.description.empty() ? 0 : description->getContentSize().height;
    // The 5 keeps the text off the parts above it. A description 30 high raises them by 35, and
    // the plate grows by the same 35.
    const float raised = own > 0 ? own + 5 : 0;

    Node* plate =
        createPlate(formatText("clce_group_bace_bg_%d.png", group.id),
                    {size.width, size.height + raised}, {0, size.height - 29, size.width, 1});
    // Hung by its upper left corner, the text fills the gap from the top down.
    addChildAt(plate, description, placeOf(COLOSSEUM_SCHEDULE_GROUP_DESCRIPTION) + Point{5, raised},
               {0, 1});
    addFaces(plate, group.champions, raised);
    addChildAt(plate, safeCreateForCCSprite(formatText("clce_title_%d.png", group.id)),
               placeOf(COLOSSEUM_SCHEDULE_GROUP_TITLE) + Point{0, raised}, {});

    auto* button =
        RZMenuItemSprite::createWithFileName(COLOSSEUM_SCHEDULE_DETAIL_BUTTON.getFilename());
    button->setAnchorPoint({});
    // The button needs the raise as well, or it would stay behind when the title and the faces
    // move up.
    button->setPosition(placeOf(COLOSSEUM_SCHEDULE_DETAIL_BUTTON) + Point{0, raised});
    button->setCallback(showDetails);
    plate->addChild(packageListButtons({button}, buttonPriority));

    Node* row = createPlate("clce_bace_bg_02.png", {WIDTH, size.height + raised}, {0, 1, WIDTH, 3});
    addChildAt(row, plate, {9, 0}, {});
    return row;
}

Node* SchedulePlates::createEnd() {
    return safeCreateForCCSprite("clce_bace_bg_03.png");
}

Node* SchedulePlates::createChampions(const ColosseumTimetable::Group& group) {
    InfoColumn column(249);
    for (const Champion& champion : group.champions) {
        // The addresses are compared, not the champions, so the loop has to go by reference: with
        // copies the last row would get a line, too. An empty group never reaches back().
        column.addNode(createChampion(champion, &champion != &group.champions.back()), 0);
    }
    return column.build();
}
