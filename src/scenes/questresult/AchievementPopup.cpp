/*
 * Turns an achievement from the quest result into a popup that can wait in a row with others. of()
 * looks up the texts, createCommand() packs them into a command, and execute() builds the layer
 * only when the command is run. The layer draws the title plate, two lines of description and, if
 * one of the two limit flags is set, a picture about the limit. Without that picture the other
 * parts move to close the gap.
 */
#include "scenes/questresult/AchievementPopup.h"

#include "db/master/MstAchievement.h"
#include "db/models/Rows.h"
#include "engine/Actions.h"
#include "engine/Sprite.h"
#include "scenes/questresult/FinishReply.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/popup/RZMultiPopupCommand.h"
#include "ui/reward/RewardPopupHelper.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForLayout.h"

using engine::Node;
using engine::Point;
using engine::Sprite;

namespace {

enum ZOrder { Z_PLATE = 2, Z_TEXT = 3 };

constexpr int kWidth = 260;
// Used on both sides of the gap: placeOf() shifts the plate and the lines by it, and init() gives
// it to the OK button.
constexpr float kRoomOfLimit = 24;

class AchievementCommand : public RZMultiPopupCommand {
public:
    AchievementCommand(int priority, const AchievementPopup& content)
        : RZMultiPopupCommand(priority), m_content(content) {
        // The same priority goes on to the layer in execute(), so this popup takes touches at the
        // level of the reward popups.
        setTouchPriority(RewardPopupHelper::TOUCH_PRIORITY);
    }

    void execute() override {
        AchievementPopupLayer* popup = AchievementPopupLayer::create(m_content);
        popup->setTouchPriority(getTouchPriority());
        popup->setOkButtonDelegate({this, &AchievementCommand::closePopupByTap});
        showPopup(popup);
    }

private:
    // A copy, because the command may run after the AchievementPopup that made it is gone.
    AchievementPopup m_content;
};

RZSlideText* createLine(const std::string& text) {
    RZSlideText* line = RZSlideText::create(
        text, {.width = kWidth, .height = 20, .pattern = FontCodes::FONT_PATTERN_16_B});
    // Anchored in its middle, so the positions given to a line below mean the centre of its text.
    line->setAnchorPoint({0.5f, 0.5f});
    line->startInnerScheduler();
    return line;
}

}  // namespace

std::optional<AchievementPopup> AchievementPopup::of(const QuestResult::Achievement& achievement) {
    using masterdb4::MstAchievement;
    // An achievement that is unknown or disabled gives no row, and of() then returns nothing to
    // show.
    const auto row = findRows<MstAchievement>(MstAchievement::ServerId == achievement.id &&
                                              MstAchievement::Enable == 1)
                         .first();
    // tellsLimit isn't set here and keeps its default; only isLimitRaised comes from the result.
    return row ? std::optional(AchievementPopup{.title = row->title,
                                                .description = row->getConditionDescription,
                                                .subDescription = row->getConditionDescriptionSub,
                                                .isLimitRaised = achievement.isIncreasedMaxFellow})
               : std::nullopt;
}

std::unique_ptr<RZMultiPopupCommand> AchievementPopup::createCommand(int priority) const {
    return std::make_unique<AchievementCommand>(priority, *this);
}

AchievementPopupLayer* AchievementPopupLayer::create(const AchievementPopup& content) {
    return engine::make<AchievementPopupLayer>(content);
}

bool AchievementPopupLayer::init(const AchievementPopup& content) {
    // The content and the values for the OK button are set before the base class's init(), so they
    // are in place for whatever it builds.
    m_content = content;
    // The same condition stands in placeOf() and showGetDescription(). The three must agree, or
    // the layout leaves a gap or the picture lands on other parts.
    if (!m_content.isLimitRaised && !m_content.tellsLimit) {
        m_okDelay = 1.5f;
        m_okRaise = kRoomOfLimit;
    }
    return RZAchievementPopupLayer::init();
}

Point AchievementPopupLayer::placeOf(float y) const {
    // With y 240 the place is worked out from 264 when there is no picture, and from 240 when
    // there is one.
    const bool hasRoom = !m_content.isLimitRaised && !m_content.tellsLimit;
    return convertToNodeSpace(
        UtilityForKorvel::convertToGL({160, y + (hasRoom ? kRoomOfLimit : 0)}));
}

Node* AchievementPopupLayer::getShowCongrats() {
    // The lines grow around their middle.
    constexpr Point kHalfRow{0, 10};
    Node* lines = Node::create();
    lines->setPosition(placeOf(170));
    RZSlideText* description = createLine(m_content.description);
    // Half of the height of 20 that createLine() gives a line, so the two rows lie 20 apart and
    // meet without overlapping.
    description->setPosition(kHalfRow);
    lines->addChild(description);
    RZSlideText* sub = createLine(m_content.subDescription);
    sub->setPosition(-kHalfRow);
    lines->addChild(sub);
    addChild(lines, Z_TEXT);
    return lines;
}

Node* AchievementPopupLayer::getRewardPlate() {
    Sprite* plate = UtilityForLayout::safeCreateForCCSprite("achivement_unlock_pop_label.png");
    plate->setPosition(placeOf(240));
    addChild(plate, Z_PLATE);
    RZSlideText* title = createLine(m_content.title);
    title->setPosition(UtilityForKorvel::getNodeCenter(plate->getContentSize()) - Point{0, 5});
    plate->addChild(title);
    // The badge is an extra: if its animation can't be created, the plate is shown without it.
    if (RZSSPlayer* badge = RZSSPlayer::create(m_content.newAnimation, 0)) {
        badge->setPosition({38, 44});
        plate->addChild(badge);
    }
    return plate;
}

void AchievementPopupLayer::showGetDescription() {
    if (!m_content.isLimitRaised && !m_content.tellsLimit) {
        return;
    }
    constexpr float kTime = 0.25f;
    // A raised limit comes first: if both flags are set, the reward picture is shown and not the
    // one for tellsLimit.
    Sprite* limit = UtilityForLayout::safeCreateForCCSprite(
        m_content.isLimitRaised ? "achivement_unlock_pop_reward.png"
                                : "achivement_unlock_pop_reward_limit.png");
    limit->setPosition(placeOf(313));
    // The picture starts small and invisible; both actions last a quarter of a second, so it
    // reaches full size and full opacity at the same moment.
    limit->setScale(0.8f);
    limit->setOpacity(0);
    addChild(limit, Z_TEXT);
    limit->runAction(engine::Parallel::create(
        {engine::ScaleTo::create(kTime, 1), engine::FadeTo::create(kTime, 255)}));
}
