/*
 * Builds a popup that shows one character as a possible supporter, with buttons to select him or
 * go back. The window is put together from the bottom: first the buttons, then the text of the
 * support skill in a scroll view. Name, figures and icon have layouts in screen coordinates, so
 * they hang on a helper node that shifts the screen's origin into the window.
 */
#include "scenes/deck/SupporterPopup.h"

#include "data/character/CharacterDataDetail.h"
#include "db/models/master/character/MstSupportSkillEffectModel.h"
#include "framework/core/TextFormat.h"
#include "scenes/deck/CrewParts.h"
#include "text/character_box.h"
#include "ui/character/CharacterStatusParts.h"
#include "ui/character/RZCharacterIconSprite.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/characterbox.h"
#include "ui/scroll/LTScrollView.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/skill/SkillPopups.h"
#include "ui/util/UtilityForList.h"
#include "ui/widgets/RZNodeAnimator.h"
#include "ui/widgets/RZPopupWindow.h"

namespace layout = rzlayout::characterbox;
namespace text = rzresource::character_box;
using engine::Node;
using engine::Point;

namespace {

constexpr engine::Size kSize{264, 348};
constexpr Point kMiddle{160, 222};

void addName(const CharacterDataDetail& character, Node* screen) {
    // Both names go through here, centred on their place by the anchor. Each label is a sliding
    // text whose own scheduler has to be started.
    const auto add = [screen](const std::string& name, const rzlayout::Layout& place) {
        RZSlideText* label = RZSlideText::create(name, place);
        label->setAnchorPoint({0.5f, 0});
        label->startInnerScheduler();
        screen->addChild(label);
    };
    // A character without a second name gets NAME_ONE; with one, the name moves to NAME and the
    // second name takes KANA.
    add(character.name, character.subName.empty() ? layout::NAME_ONE : layout::NAME);
    if (!character.subName.empty()) {
        add(character.subName, layout::KANA);
    }
}

void addFigures(const CharacterDataDetail& character, Node* screen) {
    screen->addChild(RZLabelTTF::createWithLayout(formatText(text::LEVEL.get(), character.level),
                                                  layout::LEVEL));
    // One entry per figure keeps its caption, value, bonus and three places together, so a further
    // figure needs only a further entry. Texts and layouts are held by reference, which suffices
    // because the array lives no longer than this call.
    const struct {
        const rzresource::StringResource& name;
        const rzlayout::Layout& namePlace;
        int value;
        int plus;
        const rzlayout::Layout& place;
        const rzlayout::Layout& plusPlace;
    } figures[] = {
        {text::HEALTH_LABEL, layout::HEALTH_LABEL, character.health, character.healthPlus,
         layout::HEALTH, layout::HEALTH_PLUS},
        {text::ATTACK_LABEL, layout::ATTACK_LABEL, character.attackDamage,
         character.attackDamagePlus, layout::ATTACK, layout::ATTACK_PLUS},
        {text::RESTORATION_LABEL, layout::RESTORATION_LABEL, character.restoration,
         character.restorationPlus, layout::RESTORATION, layout::RESTORATION_PLUS},
    };
    for (const auto& figure : figures) {
        screen->addChild(RZLabelTTF::createWithLayout(figure.name, figure.namePlace));
        RZNodeAnimator* number = UtilityForCharacter::generateLabelForPlusOnTTF(
            figure.value, figure.plus, figure.place, figure.plusPlace);
        number->startAnimation();
        screen->addChild(number);
    }
}

void addSkill(const SupportSkill& skill, RZPopupWindow* popup) {
    constexpr float kHeight = 172;
    // The skill's own description at its level comes first, and the explanations of its targets
    // follow as further sections of the same text.
    SkillPopup::Sections sections{
        {.text = MstSupportSkillEffectModel::getDescription(skill.id, skill.level),
         .level = skill.level}};
    const auto targets = SkillPopups::explainSupportTargets(skill.id);
    sections.insert(sections.end(), targets.begin(), targets.end());
    // The height is fixed at kHeight, so that a longer text scrolls and the window doesn't grow
    // with it.
    LTScrollView* view = popup->buildScrollView(SkillPopup::createTexts(sections), kHeight);
    popup->addChild(view);
    UtilityForList::addVerticalScrollBar(popup, view);
}

}  // namespace

// The window is returned without a parent, so the caller has to add it to the scene. Both
// callbacks are moved into the buttons.
RZPopupWindow* createSupporterPopup(const CharacterDataDetail& character,
                                    std::function<void()> select, std::function<void()> back,
                                    int priority) {
    constexpr Point kIcon{76, 309};
    RZPopupWindow* popup = RZPopupWindow::createMessagePopup(priority, kSize);
    popup->setPosition(kMiddle);
    popup->addTwoButton(text::SELECT, std::move(select), text::BACK, std::move(back));
    popup->addHeight(RZPopupWindow::MARGIN / 2);
    // Only the first support skill is shown. A character without any gets the same window without
    // the scroll view, as front() must not be called on an empty list.
    if (!character.supportSkills.empty()) {
        addSkill(character.supportSkills.front(), popup);
    }
    // What stands above the skill has its place on the screen, at whose corner this node lies.
    Node* screen = Node::create();
    // With these sizes the node lies at (132 - 160, 174 - 222) = (-28, -48). A child at the
    // screen's (160, 222) thus comes to (132, 174), the middle of the window, and the icon's (76,
    // 309) comes to (48, 261).
    screen->setPosition(Point{kSize.width / 2, kSize.height / 2} - kMiddle);
    popup->addChild(screen);
    addName(character, screen);
    addFigures(character, screen);
    RZCharacterIconSprite* icon = RZCharacterIconSprite::create(character);
    icon->addPlusNumber();
    icon->setPosition(kIcon);
    screen->addChild(icon);
    return popup;
}
