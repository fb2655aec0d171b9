/*
 * Lets the player pick an attribute and up to two types for the user of a skill, then applies them
 * to the battle. build() fills two picture grids, marks what the user is now and stacks the popup
 * from the bottom up. confirm() reads the picks back, and only when a type is picked does it
 * change the user, finish the popup and show the effect and the outcome. Grid places count from 0
 * and kinds from 1, so each crossing between them shifts by one.
 */
#include "battle/menus/KindChoice.h"

#include "battle/actors/Actor.h"
#include "battle/elements/Effect.h"
#include "battle/elements/Places.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/flow/QuestLogic.h"
#include "battle/run/BattleRun.h"
#include "battle/skills/Answers.h"
#include "engine/Sprite.h"
#include "sound/SoundManager.h"
#include "text/quest.h"
#include "ui/character/AttributeSign.h"
#include "ui/elements/Parts.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/util/UtilityForCharacter.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZMenuItemSprite.h"
#include "ui/widgets/RZPopupWindow.h"

namespace Quest {
namespace {

constexpr int kAttributes = 5;
constexpr int kTypes = 8;

std::string pictureOf(Attribute attribute) {
    return UtilityForCharacter::getQuestAttributeIconFilename(static_cast<int>(attribute));
}

std::string pictureOf(CharacterType type) {
    return "common_typ_icn_" + std::to_string(static_cast<int>(type)) + ".png";
}

std::string signOfType(int type) {
    return "filter_type_icn_" + std::to_string(type) + ".png";
}

// Kinds start at 1, so the picture of kind k stands at place k - 1. build() and confirm() rely on
// this order.
std::vector<engine::Node*> picturesOf(int count, std::string (*fileOf)(int kind)) {
    std::vector<engine::Node*> pictures;
    for (int kind = 1; kind <= count; ++kind) {
        pictures.push_back(UtilityForLayout::safeCreateForCCSprite(fileOf(kind)));
    }
    return pictures;
}

// The gap added last lies above the grid, between it and the heading that the caller adds next.
void addGrid(RZPopupWindow& popup, const PickGrid& grid, float spacing, int columns) {
    popup.addButtonsFromTopLeft({grid.items().begin(), grid.items().end()}, spacing, columns,
                                engine::Node::kNoTag, {});
    popup.addHeight(RZPopupWindow::MARGIN);
}

engine::Node* createHeading(const std::string& caption) {
    engine::Sprite* line = UtilityForLayout::safeCreateForCCSprite("sort_separator.png");
    const engine::Size& size = line->getContentSize();
    addPicture(*line, caption, {size.width / 2 - 8, size.height / 2 - 3}, 1);
    return line;
}

// Shows the attribute and the types that he has now.
engine::Node* createCurrentKind(const Actor& user) {
    using namespace rzresource::quest;
    constexpr float kHeight = 10;
    constexpr float kGap = 4;
    constexpr float kIconScale = 0.67f;
    auto* row = engine::Node::create();
    float x = 0;
    // Lines the nodes up from left to right, centred on the row's height. x moves on by the scaled
    // width: an icon 30 wide takes 30 * 0.67 = 20.1, and with the gap the next node starts 24.1
    // further on.
    const auto add = [&](engine::Node* node, float scale) {
        node->setScale(scale);
        node->setAnchorPoint({0, 0.5f});
        node->setPosition({x, kHeight / 2});
        row->addChild(node);
        x += node->getContentSize().width * scale + kGap;
    };
    const auto addText = [&add](const std::string& text) {
        add(RZLabelTTF::createNormalFont(text, FontCodes::FONT_PATTERN_12), 1);
    };
    const auto addIcon = [&add](const std::string& file) {
        add(UtilityForLayout::safeCreateForCCSprite(file), kIconScale);
    };
    addText(CURRENT_ATTRIBUTE);
    addIcon(pictureOf(user.attributeInForce()));
    addText(CURRENT_CHARACTER_TYPE);
    // The second type may be None, and then it gets no icon.
    for (const CharacterType type :
         {user.parameter.characterType, user.parameter.subCharacterType}) {
        if (type != CharacterType::None) {
            addIcon(pictureOf(type));
        }
    }
    // Takes off the gap that add() left behind the last node, so that the row is exactly as wide
    // as its content.
    row->setContentSize({x - kGap, kHeight});
    return row;
}

}  // namespace

RZPopupWindow* KindChoice::build() {
    using namespace rzresource::quest;
    constexpr float kWidth = 280;
    const Actor& user = *m_choice.user;
    // One attribute can be picked here, but two types in the grid below.
    m_attributes.emplace(picturesOf(kAttributes, getAttributeSignFilename), 1,
                         PickGrid::Look::Bright);
    m_types.emplace(picturesOf(kTypes, signOfType), 2, PickGrid::Look::Bright);
    // Starts with the attribute in force, the same one that createCurrentKind() shows, so
    // confirming without touching this grid hands it on unchanged.
    m_attributes->pick(static_cast<int>(user.attributeInForce()) - 1);
    for (const CharacterType type :
         {user.parameter.characterType, user.parameter.subCharacterType}) {
        m_types->pick(static_cast<int>(type) - 1);
    }
    RZPopupWindow* const popup =
        RZPopupWindow::createMessagePopup(RZPopupWindow::DEFAULT_BUTTON_PRIORITY, {kWidth, 0});
    // The popup grows upwards: the button ends up at the bottom and the request to select at the
    // top. That is why each heading is added after its grid.
    popup->addButton(KETTEI, [this] { confirm(); });
    popup->addHeight(RZPopupWindow::MARGIN);
    popup->addColorLabel(MONTAGE_SUPPLEMENT);
    popup->addHeight(RZPopupWindow::MARGIN / 2);
    addGrid(*popup, *m_types, 6, 4);
    popup->addItem(createHeading("filter_type_text.png"));
    popup->addHeight(RZPopupWindow::MARGIN);
    addGrid(*popup, *m_attributes, 0, 5);
    popup->addItem(createHeading("filter_attribute_text.png"));
    popup->addHeight(RZPopupWindow::MARGIN / 2);
    popup->addItem(createCurrentKind(user));
    popup->addHeight(RZPopupWindow::MARGIN);
    popup->addLabel(MONTAGE_SELECT);
    popup->addHeight(RZPopupWindow::MARGIN);
    popup->resizeHeight();
    return popup;
}

// Without a type nothing is changed and the popup stays open after the message, so the player can
// pick again. A missing attribute doesn't stop him.
void KindChoice::confirm() {
    SoundManager::playTapSE();
    const std::vector<int>& types = m_types->picks();
    if (types.empty()) {
        tell(rzresource::quest::QUEST_SELECT_TYPE_NONE_ALERT);
        return;
    }
    // Turns picks into types and fills up with None: picks {3} give type 4 and None, picks {3, 0}
    // give types 4 and 1, in the order of the list.
    const auto typeAt = [&types](size_t place) {
        return place < types.size() ? static_cast<CharacterType>(types[place] + 1)
                                    : CharacterType::None;
    };
    const std::vector<int>& attributes = m_attributes->picks();
    // With no pick, None is passed on instead of the attribute in force.
    const auto attribute =
        attributes.empty() ? Attribute::None : static_cast<Attribute>(attributes.front() + 1);
    Outcome outcome;
    // Comes before the rest because it fills the outcome, which is shown once the popup is
    // finished and the effect has been added.
    changeKind(*m_run.battle, *m_choice.user, attribute, typeAt(0), typeAt(1), outcome);
    finish();
    m_run.elements->add<Effect>("lite_transform.ssd", standOf(*m_choice.user), FieldDepth::Hit);
    m_run.logic->show(outcome);
}

}  // namespace Quest
