/*
 * Shows a character's status above a frame of growth buttons and reports which one was tapped. The
 * table kButtons drives the buttons: each row ties a GrowthWay to its place, its pictures and a
 * function that judges the look from the character and his final form. init prepares the shown
 * record and the board first, because addStatus and addButtons read the one and draw on the other.
 * A tap on a growth button ends in choose, which removes the layer and calls the callback; the
 * back button and the back key end in close, which only removes it.
 */
#include "ui/growth/ReinforceMenuLayer.h"

#include <algorithm>
#include <ranges>

#include "data/character/CharacterGrowth.h"
#include "data/character/HighestForm.h"
#include "data/character/LevelLimitBreak.h"
#include "data/growth/TeamSkillChoice.h"
#include "data/user/UserDataManager.h"
#include "db/models/master/character/MstEvolutionModel.h"
#include "engine/ColorLayer.h"
#include "engine/Director.h"
#include "engine/Sprite.h"
#include "framework/core/Clock.h"
#include "sound/SoundManager.h"
#include "text/character_box.h"
#include "ui/animation/UIAnimation.h"
#include "ui/character/CharacterStatusParts.h"
#include "ui/character/RZCharacterIconSprite.h"
#include "ui/label/LiveText.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/reinforce_menu.h"
#include "ui/scene/BackKeyExecuteStatus.h"
#include "ui/util/NodeTree.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/TouchPriority.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZCommonButton.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZNodeAnimator.h"

using namespace rzlayout::reinforce_menu;
using Detail = CharacterDataDetail;
using engine::Point;
using engine::Sprite;
using rzlayout::Layout;
namespace text = rzresource::character_box;

namespace {

// The layer stops touches at this priority, and its buttons use one less so that they are asked
// before it. With equal or larger numbers the layer could take their taps.
constexpr int kPriority = TouchPriority::ABOVE_ALL;

}  // namespace

// The layouts are held by reference and must live as long as the static table. Of "place" only the
// center point is used, counted from the frame's lower left corner; of the other three only the
// name of the picture.
struct ReinforceMenuLayer::Button {
    GrowthWay way;
    const Layout& place;
    const Layout& normal;
    const Layout& most;
    const Layout& off;
    // The final form tells what the character will still learn.
    Look (*getLook)(const Detail& character, const Detail* finalForm);
};

namespace {

template <class Look>
Look getLook(bool isThere, bool isAtMost) {
    // Off wins over Most: a way that is not there stays Off even when its second condition holds.
    return !isThere ? Look::Off : isAtMost ? Look::Most : Look::Normal;
}

bool hasAllTeamSkills(const Detail& character, int slots) {
    // The count matters as well as the levels: with 3 slots, two skills at the highest plus are
    // not enough. An empty list passes for 0 slots, but the caller shows Off in that case.
    return std::ssize(character.optionSkills) >= slots &&
           std::ranges::all_of(character.optionSkills, [](const TeamSkill& skill) {
               return skill.plus >= TeamSkillChoice::HIGHEST;
           });
}

}  // namespace

// Buttons are added in this order. Status repeats its normal picture for Most and Coop repeats it
// for Off, because their functions never return those looks.
const ReinforceMenuLayer::Button ReinforceMenuLayer::kButtons[] = {
    {GrowthWay::Level, REINFORCE_LEVEL_BUTTON_LAYOUT, REINFORCE_LEVEL_BUTTON_NORMAL,
     REINFORCE_LEVEL_BUTTON_MAX, REINFORCE_LEVEL_BUTTON_DEACTIVE,
     [](const Detail& c, const Detail*) {
         // The limit is that of the present form, not of the final one.
         return getLook<Look>(c.isNormalCharacter(), c.level >= c.maxLevel);
     }},
    {GrowthWay::LevelLimitBreak, REINFORCE_LEVEL_LIMIT_BREAK_BUTTON_LAYOUT,
     REINFORCE_LEVEL_LIMIT_BREAK_BUTTON_NORMAL, REINFORCE_LEVEL_LIMIT_BREAK_BUTTON_MAX,
     REINFORCE_LEVEL_LIMIT_BREAK_BUTTON_DEACTIVE,
     [](const Detail& c, const Detail*) {
         return getLook<Look>(c.isNormalCharacter() && c.levelLimitBreakEnabled,
                              isLevelLimitBreakMax(c));
     }},
    {GrowthWay::TeamSkill, REINFORCE_OPTION_SKILL_BUTTON_LAYOUT,
     REINFORCE_OPTION_SKILL_BUTTON_NORMAL, REINFORCE_OPTION_SKILL_BUTTON_MAX,
     REINFORCE_OPTION_SKILL_BUTTON_DEACTIVE,
     [](const Detail& c, const Detail* finalForm) {
         // Slots that only the final form has count too. With 2 slots now and 3 in the final form,
         // two finished skills still show Normal, since 2 is below 3. A missing final form adds
         // nothing.
         const int slots = std::max(c.getMaxOptionSkillCount(),
                                    finalForm ? finalForm->getMaxOptionSkillCount() : 0);
         return getLook<Look>(c.isNormalCharacter() && slots > 0, hasAllTeamSkills(c, slots));
     }},
    {GrowthWay::SupportSkill, REINFORCE_SUPPORT_SKILL_BUTTON_LAYOUT,
     REINFORCE_SUPPORT_SKILL_BUTTON_NORMAL, REINFORCE_SUPPORT_SKILL_BUTTON_MAX,
     REINFORCE_SUPPORT_SKILL_BUTTON_DEACTIVE,
     [](const Detail& c, const Detail* finalForm) {
         // A locked support skill also makes the button available, provided that the final form
         // has one.
         const bool has = c.hasSupportSkill() ||
                          (c.lockedSupportSkill && finalForm && finalForm->hasSupportSkill());
         // While the skill is still locked the list can be empty; the check for that keeps such a
         // character at Normal instead of Most.
         return getLook<Look>(c.isNormalCharacter() && has,
                              !c.supportSkills.empty() && isSupportSkillsLevelMax(c));
     }},
    {GrowthWay::PotentialSkill, REINFORCE_POTENTIAL_SKILL_BUTTON_LAYOUT,
     REINFORCE_POTENTIAL_SKILL_BUTTON_NORMAL, REINFORCE_POTENTIAL_SKILL_BUTTON_MAX,
     REINFORCE_POTENTIAL_SKILL_BUTTON_DEACTIVE,
     [](const Detail& c, const Detail*) {
         return getLook<Look>(c.isNormalCharacter() && c.hasPotentialSkillAll(),
                              isPotentialSkillsLevelMax(c));
     }},
    {GrowthWay::Skill, REINFORCE_SKILL_BUTTON_LAYOUT, REINFORCE_SKILL_BUTTON_NORMAL,
     REINFORCE_SKILL_BUTTON_MAX, REINFORCE_SKILL_BUTTON_DEACTIVE,
     [](const Detail& c, const Detail*) {
         return getLook<Look>(c.isNormalCharacter() && c.abilityId > 0, isAbilityMaxLevel(c));
     }},
    {GrowthWay::Status, REINFORCE_STATUS_BUTTON_LAYOUT, REINFORCE_STATUS_BUTTON_NORMAL,
     REINFORCE_STATUS_BUTTON_NORMAL, REINFORCE_STATUS_BUTTON_DEACTIVE,
     [](const Detail& c, const Detail*) { return getLook<Look>(c.isNormalCharacter(), false); }},
    {GrowthWay::ArenaSkill, REINFORCE_ZUROVEZ_ERARO_BUTTON_LAYOUT,
     REINFORCE_ZUROVEZ_ERARO_BUTTON_NORMAL, REINFORCE_ZUROVEZ_ERARO_BUTTON_MAX,
     REINFORCE_ZUROVEZ_ERARO_BUTTON_DEACTIVE,
     [](const Detail& c, const Detail*) {
         // One of the three ids is enough, and isNormalCharacter is not asked here, unlike in most
         // rows.
         return getLook<Look>(
             c.piratesActiveSkillId > 0 || c.piratesPassiveSkillId > 0 || c.piratesGpAbilityId > 0,
             c.isZurovezEraroSkillLevelMax());
     }},
    {GrowthWay::Coop, REINFORCE_MULTI_BATTLE_BUTTON_LAYOUT, REINFORCE_MULTI_BATTLE_BUTTON_NORMAL,
     REINFORCE_MULTI_BATTLE_BUTTON_MAX, REINFORCE_MULTI_BATTLE_BUTTON_NORMAL,
     [](const Detail& c, const Detail*) {
         // Most needs all four parts finished; a single open one keeps the button at Normal.
         return getLook<Look>(true, c.isCoopLeaderSkillLevelMax() && c.isCoopSkillLevelMax() &&
                                        c.isMaxLuck() && c.isCoopPlusStatusMAX());
     }},
    {GrowthWay::Evolution, EVOLUTION_BUTTON_LAYOUT, EVOLUTION_BUTTON_NORMAL, EVOLUTION_BUTTON_MAX,
     EVOLUTION_BUTTON_DEACTIVE,
     [](const Detail& c, const Detail*) {
         using Model = MstEvolutionModel;
         const int type = Model::checkEvolutionType(c.characterId);
         // Types other than EVOLUTION_TYPE_NOMAL need CanSpecialEvolution at the present second.
         // That holds for the degeneration type too, so it shows Most only while this is true and
         // Off otherwise.
         const bool isOpen = type == Model::EVOLUTION_TYPE_NOMAL ||
                             Model::CanSpecialEvolution(c.characterId, Clock::wallSeconds());
         return getLook<Look>(c.isNormalCharacter() && type >= 0 && isOpen,
                              type == Model::EVOLUTION_TYPE_DEGENERATION);
     }},
    {GrowthWay::LimitBreak, LIMIT_BREAK_BUTTON_LAYOUT, LIMIT_BREAK_BUTTON_NORMAL,
     LIMIT_BREAK_BUTTON_MAX, LIMIT_BREAK_BUTTON_DEACTIVE,
     [](const Detail& c, const Detail*) {
         // Both comparisons must hold for Most. With a highest sequence of 5, sequence 5 and count
         // 4 give Most, while sequence 5 and count 5 give Normal.
         return getLook<Look>(c.isNormalCharacter() && c.limitBreakCount > 0,
                              c.limitBreakSequence >= getLimitBreakMaxSequence(c) &&
                                  c.limitBreakSequence > c.limitBreakCount);
     }},
};

ReinforceMenuLayer* ReinforceMenuLayer::create(const Record& character, Chosen chosen) {
    return engine::make<ReinforceMenuLayer>(character, std::move(chosen));
}

bool ReinforceMenuLayer::init(const Record& character, Chosen chosen) {
    if (!RZTouchStopLayer::init()) {
        return false;
    }
    m_finalForm = createCharacterFinalReinforce(character->characterId);
    // The record is shared with the caller and const, so the conversion to match the final form
    // works on a copy. Everything shown afterwards, and every button's look, comes from this copy.
    auto shown = std::make_shared<Detail>(*character);
    if (m_finalForm) {
        convertCharacter1120(*shown, *m_finalForm);
    }
    m_character = std::move(shown);
    m_chosen = std::move(chosen);
    setTouchPriority(kPriority);
    addBlackLayer();
    m_board = DetailBoard::create({});
    addChild(m_board, 1);
    addStatus();
    addButtons();
    // The board slides in once it is filled, and its children move along with it.
    UIAnimation::slidIn(m_board);
    return true;
}

void ReinforceMenuLayer::addStatus() {
    const Detail& character = *m_character;
    // Darkens the screen's header and footer, which have texts and buttons at the same places.
    constexpr float kFloor = 383;
    constexpr float kFooter = 58;
    const engine::Size& screen = engine::Director::instance().getWindowSize();
    // Both grounds are as large as the screen. The first reaches upward from 383; the second
    // starts at 58 minus the height, so with a height of 960 it lies at -902 and its upper edge is
    // at 58. The strip between 58 and 383 is left to the button frame.
    for (const float y : {kFloor, kFooter - screen.height}) {
        Node* const ground =
            engine::ColorLayer::create({0, 0, 0, 190}, {screen.width, screen.height});
        ground->setPosition({0, y});
        m_board->addChild(ground);
    }
    for (const auto& [words, place] :
         {std::pair<const std::string&, const Layout&>{character.name, NAME},
          {character.subName, KANA}}) {
        // addText may give no node, and then there is nothing to align.
        if (Node* const line = m_board->addText(words, place)) {
            line->setAnchorPoint({0.5f, 0.5f});
        }
    }
    static constexpr Point kRight{1, 0.5f};
    static constexpr Point kLeft{0, 0.5f};
    m_board->addChild(
        RZLabelTTF::createWithLayout(formatText(text::LEVEL.get(), character.level), LEVEL));
    // Name and value share one x: the name ends at 172 and the value begins there, so they meet at
    // the same place however long the words are. The row's layout gives only the height and the
    // font.
    const auto addPair = [this](const std::string& name, const std::string& value,
                                const Layout& row) {
        constexpr float kBetween = 172;  // beside his portrait
        const auto add = [&](const std::string& words, const Point& anchor) {
            UtilityForKorvel::addChildAt(m_board,
                                         RZLabelTTF::createNormalFont(words, row.getFontPattern()),
                                         {kBetween, row.getPoint().y}, anchor);
        };
        add(name, kRight);
        add(value, kLeft);
    };
    addPair(
        text::SKILL_LEVEL_LABEL,
        character.abilityMaxLevel > 0
            ? formatText(text::SKILL_LEVEL.get(), character.abilityLevel, character.abilityMaxLevel)
            : text::SKILL_LEVEL_NONE.get(),
        SKILL_LEVEL_LABEL);
    addPair(text::LUCK_LABEL, std::to_string(character.getLuck()), LUCK);
    const struct {
        const rzresource::StringResource& name;
        const Layout& namePlace;
        int value;
        int plus;
        const Layout& place;
        const Layout& plusPlace;
    } rows[] = {
        {text::HEALTH_LABEL, HEALTH_LABEL, character.health, character.healthPlus, HEALTH,
         HEALTH_PLUS},
        {text::ATTACK_LABEL, ATTACK_LABEL, character.attackDamage, character.attackDamagePlus,
         ATTACK, ATTACK_PLUS},
        {text::RESTORATION_LABEL, RESTORATION_LABEL, character.restoration,
         character.restorationPlus, RESTORATION, RESTORATION_PLUS},
    };
    for (const auto& row : rows) {
        m_board->addChild(RZLabelTTF::createWithLayout(row.name, row.namePlace));
        RZNodeAnimator* value = UtilityForCharacter::generateLabelForPlusOnTTF(
            row.value, row.plus, row.place, row.plusPlace);
        m_board->addChild(value);
        value->startAnimation();
    }
    auto* icon = RZCharacterIconSprite::createAsChosen(character);
    icon->addPlusNumber();
    icon->addVersusIcon();
    UtilityForKorvel::addChildAt(m_board, icon, ICON.getCenterPoint());
}

void ReinforceMenuLayer::addButtons() {
    const Sprite* frame = m_board->addPicture(
        REINFORCE_MENU_FRAME.getFilename(),
        {UtilityForKorvel::getGameWindowCenter().x, REINFORCE_MENU_FRAME.getCenterPoint().y});
    // Read after the frame has its place, because the title and all buttons are positioned from
    // this box.
    const engine::Rect box = frame->getBoundingBox();
    // Centers the title on the frame's upper edge: a box at 20, 60 of 600 by 320 puts it at 320,
    // 380.
    m_board->addPicture(REINFORCE_MENU_FRAME_TITLE.getFilename(),
                        {box.x + box.width / 2, box.y + box.height});
    const Point origin{box.x, box.y};
    for (const Button& button : kButtons) {
        const Look shown = button.getLook(*m_character, m_finalForm.get());
        const Layout& picture = shown == Look::Off    ? button.off
                                : shown == Look::Most ? button.most
                                                      : button.normal;
        RZMenuItemSprite* item = RZMenuItemSprite::create(
            UtilityForLayout::safeCreateForCCSprite(picture.getFilename()));
        item->enableTapAnimation();
        item->setCallback([this, way = button.way] { choose(way); });
        // Only Off blocks the tap. A button that shows Most can still be chosen, and the screen
        // behind it opens as usual.
        item->setEnabled(shown != Look::Off);
        item->setPosition(origin + button.place.getCenterPoint());
        m_board->addChild(UtilityForLayout::packageCommonButton(item, kPriority - 1), 2);
    }
    // Asked once, when the menu opens: a campaign that begins later does not show up here until
    // the menu is opened again.
    if (UserDataManager::getInstance().isValidSkillLevelUpFixed()) {
        addSkillCampaign(origin + REINFORCE_SKILL_BUTTON_LAYOUT.getCenterPoint() + Point{0, 23});
    }
    RZCommonButton* back = RZCommonButton::createLargeButton(
        text::BACK, RZCommonButton::BUTTON_BROWN, FontCodes::FONT_COLOR_NORMAL, &BACK_BUTTON);
    back->setCallback({this, &ReinforceMenuLayer::close});
    m_board->addChild(UtilityForLayout::packageCommonButton(back, kPriority - 1), 2);
}

void ReinforceMenuLayer::addSkillCampaign(const Point& place) {
    Sprite* sign = m_board->addPicture("common_reinforce_btn_skil100_limit.png", place);
    // Above the buttons, which have 2; the remaining time goes above the sign with 4.
    m_board->reorderChild(sign, 3);
    RZLabelTTF* left =
        RZLabelTTF::createWithColor("", FontCodes::FONT_PATTERN_9, FontCodes::FONT_COLOR_RED);
    left->setPosition(place + Point{58, 1});
    // One function keeps both parts in step: it hides the sign when the campaign ends and returns
    // an empty text for the label. It holds the sign as a plain pointer, so the sign must stay on
    // the board as long as the label does.
    LiveText::keep(left, [sign]() -> std::string {
        const UserDataManager& user = UserDataManager::getInstance();
        sign->setVisible(user.isValidSkillLevelUpFixed());
        return sign->isVisible() ? user.getSkillLevelUpFixedRestTextString() : "";
    });
    m_board->addChild(left, 4);
}

void ReinforceMenuLayer::choose(GrowthWay way) {
    SoundManager::playTapSE();
    // Removal can destroy this layer and m_chosen with it, so the callback is copied first and no
    // member is touched afterwards. The layer is gone before the callback brings up whatever comes
    // next.
    const auto chosen = m_chosen;
    removeFromParent();
    chosen(way);
}

// m_chosen is not called, so the opener hears nothing of a menu that was closed without a choice.
void ReinforceMenuLayer::close() {
    SoundManager::playTapSE();
    removeFromParent();
}

void ReinforceMenuLayer::keyBackClicked() {
    // Reports the key as dealt with, then takes the same way out as the back button, sound
    // included.
    BackKeyExecuteStatus::instance()->setIsDone(true);
    close();
}
