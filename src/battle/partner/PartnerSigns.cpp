/*
 * Tells the player how the turns stand in a battle for two: whose turn it is, how long it lasts,
 * whether it can be handed over, and what has become of the partner. Each element works by
 * polling: its tick looks at the director's state, and where needed at the PartnerHub, and shows
 * or hides its node accordingly. News from the hub comes as counters, which are compared with the
 * value seen last. Only the skip button takes touches, and it leaves the decision to a
 * TurnSkipMenu.
 */
#include "battle/partner/PartnerSigns.h"

#include <algorithm>
#include <utility>

#include "battle/actors/Battle.h"
#include "battle/effects/BattleSound.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/flow/QuestLogic.h"
#include "battle/partner/PartnerHub.h"
#include "battle/partner/PartnerMenus.h"
#include "battle/run/BattleRun.h"
#include "battle/run/Waits.h"
#include "engine/AtlasLabel.h"
#include "framework/core/TextFormat.h"
#include "sound/SoundManager.h"
#include "text/TaggedName.h"
#include "text/quest.h"
#include "text/quest_global.h"
#include "ui/animation/UIAnimation.h"
#include "ui/layout/quest_ui.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZPopupWindow.h"

namespace Quest {
namespace {

bool isPartnersTurn(const BattleRun& run) {
    return run.logic->state() == DirectorState::CoopPartnerTurn;
}

// The player has his turn and hasn't attacked yet.
bool isOwnTurnOpen(const BattleRun& run) {
    return run.logic->state() == DirectorState::PlayerTurn &&
           !run.battle->marks.firstAttackRequested;
}

}  // namespace

PartnersTurnMask::PartnersTurnMask(BattleRun& run) : BaseScreenElement(run) {
    constexpr int kOpacity = 102;
    auto* mask = UtilityForLayout::safeCreateForCCSprite("quest_mask_auto.png");
    mask->setPosition(UtilityForKorvel::getGameWindowCenter());
    mask->setOpacity(kOpacity);
    auto* plate =
        UtilityForLayout::safeCreateForCCSprite("quest_ui_fight_together_standby_text_01.png");
    plate->setPosition({180, 100});
    mask->addChild(plate);
    const engine::Size& size = plate->getContentSize();
    auto* name = RZSlideText::create(withName(rzresource::quest::MULTI_CONTROL_TURN,
                                              run.battle->quest.multiBattleData.partnerNickname),
                                     {.width = static_cast<int>(size.width), .height = 20});
    name->setAnchorPoint({0.5f, 0.5f});
    name->setPosition({size.width / 2, size.height / 2});
    name->startInnerScheduler();
    plate->addChild(name);
    place(mask, ScreenDepth::AutoPlayButton);
    // Stays hidden until a tick finds that the partner has his turn.
    setVisible(false);
}

void PartnersTurnMask::tick() {
    setVisible(isPartnersTurn(m_run));
}

TurnSeconds::TurnSeconds(BattleRun& run) : BaseScreenElement(run) {
    using namespace rzlayout::quest_ui;
    auto* plate = UtilityForLayout::createSpriteFromRZLayout(QUEST_MULTI_LIMIT);
    m_number = engine::AtlasLabel::create("0", "font_pbattle_header.png", 12, 16, U'0');
    m_number->setAnchorPoint({0.5f, 0.5f});
    // The layout gives the point in the same coordinates as the plate, but a child is placed
    // relative to the plate's corner. A centre at (200, 100) and a corner at (180, 90) give (20,
    // 10).
    m_number->setPosition(QUEST_MULTI_LIMIT_TEXT.getCenterPoint() -
                          plate->getBoundingBox().origin());
    plate->addChild(m_number);
    place(plate, ScreenDepth::InformationBar);
    setVisible(false);
}

// Returns -1 when no clock is to be seen, which differs from 0, a clock that has run out: tick()
// hides the first at once and lets the second linger. The partner's clock counts only once he has
// begun.
int TurnSeconds::secondsLeft() const {
    TurnClocks& clocks = m_run.partner->clocks();
    if (isOwnTurnOpen(m_run)) {
        return clocks.ownLeft();
    }
    const bool isShown =
        isPartnersTurn(m_run) && clocks.showsPartners() && m_run.partner->hasPartnerBegun();
    return isShown ? clocks.partnersLeft() : -1;
}

void TurnSeconds::tick() {
    constexpr int kLinger = 22;
    constexpr int kMost = 999;
    constexpr int kUrgent = 10;
    constexpr engine::Color3 kAlarm{255, 0, 0};
    const int left = std::min(secondsLeft(), kMost);
    // Time left refills the linger, no clock empties it, and 0 lets it run down. After a 1 the
    // first tick at 0 leaves 21, so the 0 is seen for 21 ticks and is gone on the 22nd.
    m_linger = left > 0 ? kLinger : left < 0 ? 0 : std::max(0, m_linger - 1);
    // The partner's clock is put away only after its 0 has had its moment; doing so earlier would
    // turn the 0 into -1 and cut that short.
    if (left == 0 && m_linger == 0 && isPartnersTurn(m_run)) {
        m_run.partner->clocks().hidePartners();
    }
    setVisible(m_linger > 0);
    // The new value is stored even when the method returns here. Text, colour and alarm therefore
    // follow only a change of the number, not every tick.
    if (std::exchange(m_shown, left) == left || left < 0 || !m_number) {
        return;
    }
    // Only the player's own time turns red, from 9 down to 0. The sound and the animation come
    // with 9 to 1, as 0 is left out below.
    const bool isUrgent = isOwnTurnOpen(m_run) && left < kUrgent;
    m_number->setString(std::to_string(left));
    m_number->setColor(isUrgent ? kAlarm : engine::kWhite);
    if (isUrgent && left > 0) {
        UIAnimation::popInAttention(m_number, 0.5f);
        playBattleSE("se_btl_alert.ogg");
    }
}

SkipButton::SkipButton(BattleRun& run)
    : BaseScreenElement(run),
      m_button(UtilityForLayout::safeCreateForCCSprite("quest_fight_together_btn_skip.png")) {
    m_button->setPosition({99, 436});
    place(m_button, ScreenDepth::AutoPlayButton);
    setVisible(false);
}

bool SkipButton::mayBeUsed() const {
    // The test of m_hidden keeps a tap from working where the button is but can't be seen.
    return m_hidden == 0 && m_run.logic->mayPlayerAct() && m_run.logic->mayOpenMenu() &&
           m_run.partner->turns().maySkip();
}

void SkipButton::tick() {
    constexpr int kTicksUntilShown = 59;
    // Any tick outside the open turn winds the counter up again, so the button appears on the 59th
    // tick of the next one. As the counter starts at 0, there is no delay if the first tick
    // already falls into an open turn.
    m_hidden = isOwnTurnOpen(m_run) ? std::max(0, m_hidden - 1) : kTicksUntilShown;
    setVisible(m_hidden == 0);
    const uint8_t light = mayBeUsed() ? 255 : 127;
    m_button->setColor({light, light, light});
}

bool SkipButton::message(const Message& message) {
    if (message.kind == Message::Kind::Ended && mayBeUsed() &&
        m_button->getBoundingBox().contains(message.position)) {
        SoundManager::playTapSE();
        m_run.elements->add<TurnSkipMenu>();
        return true;
    }
    return false;
}

PartnerNotice::PartnerNotice(BattleRun& run) : BaseScreenElement(run) {
    place(engine::Node::create(), ScreenDepth::Menu);
}

// Has to be called once per tick, as it also counts down m_ticks. During other turns, menus and
// skills it returns before the counters are compared: time stands still then, and news that came
// meanwhile is noticed afterwards.
PartnerNotice::Kind PartnerNotice::due() {
    constexpr int kTicksOfReturn = 5 * BattleRun::TICKS_PER_SECOND;
    constexpr int kTicksOfAlert = 48 * BattleRun::TICKS_PER_SECOND;
    const PartnerHub& hub = *m_run.partner;
    if (!isPartnersTurn(m_run) || m_run.waits->any({Wait::Menu, Wait::Skill})) {
        return Kind::None;
    }
    if (!hub.hasPartnerBegun()) {
        return Kind::Loading;
    }
    // The exchange stands first so that the counter is taken over whatever is being shown. A sign
    // of life cuts short only the notice of silence; that of a return runs its full time.
    if (std::exchange(m_signsOfLife, hub.signsOfLife()) != hub.signsOfLife() &&
        m_news == Kind::Silent) {
        m_ticks = 0;
    }
    if (std::exchange(m_alerts, hub.alerts()) != hub.alerts()) {
        m_news = Kind::Silent;
        m_ticks = kTicksOfAlert;
    }
    // Checked last, so when an alert and a return are noticed in the same tick, the return wins.
    if (std::exchange(m_returns, hub.returns()) != hub.returns()) {
        m_news = Kind::Returned;
        m_ticks = kTicksOfReturn;
    }
    m_ticks = std::max(0, m_ticks - 1);
    return m_ticks > 0 ? m_news : Kind::None;
}

void PartnerNotice::tick() {
    const int progress = m_run.partner->partnersProgress();
    const Kind kind = due();
    if (kind != m_kind || (kind == Kind::Loading && progress != m_progress)) {
        // Must be stored before show(), which takes the number for its label from m_progress.
        m_progress = progress;
        show(kind);
    }
}

void PartnerNotice::show(Kind kind) {
    using namespace rzresource::quest_global;
    m_kind = kind;
    m_node->removeAllChildren();
    if (kind == Kind::None) {
        return;
    }
    RZPopupWindow* popup = RZPopupWindow::createDecorationPopup({304, 0});
    popup->addHeight(RZPopupWindow::MARGIN);
    if (kind == Kind::Loading) {
        // A progress of 0 is shown as dashes instead of a number.
        popup->addLabel(m_progress > 0 ? formatText(MULTI_PARTNER_LOADING_NUMBER.get(), m_progress)
                                       : "--");
    }
    popup->addTextArea(kind == Kind::Loading    ? MULTI_PARTNER_LOADING.get()
                       : kind == Kind::Returned ? MULTI_RESTORE_PARTNER.get()
                                                : rzresource::quest::IS_PARTNER_ALERT.get());
    popup->addHeight(RZPopupWindow::MARGIN);
    // The popup starts with a height of 0, so this has to follow everything that is added to it.
    popup->resizeHeight();
    popup->setPosition({160, kind == Kind::Returned ? 320.0f : 160.0f});
    m_node->addChild(popup);
}

}  // namespace Quest
