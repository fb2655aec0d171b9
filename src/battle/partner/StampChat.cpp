/*
 * Lets the two players send each other stamps, shown as balloons for a short time. A picked stamp
 * goes to the PartnerHub, and balloons are made from what the hub hands out on a later tick, the
 * own and the partner's alike. Each tick first settles whether the chat may be seen; if not, it
 * keeps back one stamp at most, otherwise it turns all that have come into balloons. The popup
 * with the stamps is open exactly while m_popup is set, and the button is disabled meanwhile.
 */
#include "battle/partner/StampChat.h"

#include <algorithm>

#include "battle/actors/Battle.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/flow/QuestLogic.h"
#include "battle/partner/PartnerHub.h"
#include "battle/presentations/SpeechBalloon.h"
#include "battle/run/BattleRun.h"
#include "battle/run/Waits.h"
#include "data/social/ChatStamps.h"
#include "db/models/user/PlayerOptions.h"
#include "engine/Actions.h"
#include "engine/Menu.h"
#include "engine/Sprite.h"
#include "sound/SoundManager.h"
#include "text/quest_global.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZMenuItemSprite.h"
#include "ui/widgets/RZPopupWindow.h"
#include "ui/widgets/RZTouchStopLayer.h"
#include "ui/widgets/StampPicker.h"

namespace Quest {
namespace {

constexpr int kTicksOfBalloon = 2 * BattleRun::TICKS_PER_SECOND;
constexpr int kTicksBetweenStamps = 5 * BattleRun::TICKS_PER_SECOND;
// Where the button is, also once the battle has ended.
constexpr engine::Point kPlace{292, 274};
constexpr engine::Point kPlaceAtEnd{292, 20};

engine::Node* createBalloon(int stamp, bool isOwn) {
    engine::Sprite* balloon = UtilityForLayout::safeCreateForCCSprite(
        isOwn ? "quest_fight_together_balloon_chat_self.png"
              : "quest_fight_together_balloon_chat_ally.png");
    engine::Sprite* picture = UtilityForLayout::safeCreateForCCSprite(ChatStamps::fileOf(stamp));
    picture->setScale(0.5f);
    picture->setPosition({30, 20});
    balloon->addChild(picture);
    return balloon;
}

}  // namespace

StampChat::StampChat(BattleRun& run)
    : BaseScreenElement(run),
      m_balloonLayer(engine::Node::create()),
      m_showsPartners(PlayerOptions::arePartnersStampsShown()) {
    const auto createPicture = [](uint8_t light) {
        auto* const picture = UtilityForLayout::safeCreateForCCSprite("chat_btn_stamp.png");
        picture->setColor({light, light, light});
        return picture;
    };
    // One picture for the normal state and a darker one for the disabled state, each a sprite of
    // its own.
    auto* button = RZMenuItemSprite::create(createPicture(255), nullptr, createPicture(128));
    button->setCallback([this] { togglePopup(); });
    button->enableTapAnimation();
    button->setPosition(kPlace);
    m_button = button;
    m_menu = engine::Menu::create({button});
    m_menu->setPosition({0, 0});
    auto* node = engine::Node::create();
    node->addChild(m_menu);
    // The balloons have their own layer because showBalloons() clears it completely, which mustn't
    // touch the menu beside it.
    node->addChild(m_balloonLayer);
    place(node, ScreenDepth::Chat);
}

bool StampChat::mayBeSeen() const {
    const std::vector<SpeechBalloon*> balloons = m_run.elements->all<SpeechBalloon>();
    // At the end it comes with the tip or the question whether to go on, which is a menu, too.
    const bool isFree = hasBattleEnded() ? m_run.waits->any({Wait::Tip, Wait::Menu})
                                         : !m_isFighting && !m_run.waits->any({Wait::Menu});
    // This relies on the order of the enum: every state up to and including WaitTitle counts as
    // too early. The chat's own popup takes no wait, or opening it would hide the chat.
    return m_run.logic->state() > DirectorState::WaitTitle && isFree &&
           std::ranges::none_of(balloons, &SpeechBalloon::isOfEnemy) &&
           !m_run.waits->any({Wait::Skill, Wait::Choice, Wait::Story, Wait::Intro, Wait::Supporter,
                              Wait::Fade, Wait::Help});
}

// From the first attack on it stays away until the next turn of either player.
void StampChat::followTurns() {
    const DirectorState state = m_run.logic->state();
    // Other states leave the flag as it is. An attack requested in the player's turn thus keeps it
    // set through the fight, until a turn of the partner or a new one of the player clears it.
    if (state == DirectorState::PlayerTurn || state == DirectorState::CoopPartnerTurn) {
        m_isFighting =
            state == DirectorState::PlayerTurn && m_run.battle->marks.firstAttackRequested;
    }
}

bool StampChat::hasBattleEnded() const {
    return m_run.logic->state() == DirectorState::QuestEnd;
}

void StampChat::tick() {
    // Has to come before mayBeSeen(), which reads the flag set here.
    followTurns();
    setVisible(mayBeSeen());
    m_blocked = std::max(0, m_blocked - 1);
    m_button->setEnabled(m_blocked == 0 && !m_popup);
    // The button keeps its place within the menu, so the menu is moved by the difference: from y =
    // 274 to 20 makes -254.
    m_menu->setPosition(hasBattleEnded() ? kPlaceAtEnd - kPlace : engine::Point());
    const auto hasEnded = [](Balloon& balloon) { return --balloon.left <= 0; };
    // The test itself counts each balloon down, so it must run once per tick. It comes before the
    // check of visibility, and balloons therefore age while the chat is hidden.
    if (std::erase_if(m_balloons, hasEnded) > 0) {
        showBalloons();
    }
    if (!isVisible()) {
        // Of all stamps that come while nothing is seen, only the first is shown later.
        for (const PartnerHub::Stamp& stamp : m_run.partner->takeStamps()) {
            m_waiting = m_waiting ? m_waiting : stamp;
        }
        return;
    }
    takeStamps();
}

void StampChat::takeStamps() {
    std::vector<PartnerHub::Stamp> stamps = m_run.partner->takeStamps();
    if (const auto waiting = std::exchange(m_waiting, std::nullopt)) {
        // The stamp that was kept back is older than those just taken, so it goes in front. The
        // exchange has emptied m_waiting, and it can't be shown twice.
        stamps.insert(stamps.begin(), *waiting);
    }
    for (const auto& [id, isOwn] : stamps) {
        // The option holds back only the partner's stamps. It is applied when a stamp arrives, so
        // switching it off leaves balloons that are already shown.
        if (isOwn || m_showsPartners) {
            m_balloons.push_back({id, isOwn, kTicksOfBalloon});
        }
    }
    if (!stamps.empty()) {
        showBalloons();
    }
}

// Builds all balloons anew from the list, at y = 372, 302, 232 and so on. When the first has run
// out, the one at 302 moves up to 372.
void StampChat::showBalloons() {
    constexpr float kTop = 372;
    constexpr float kStep = 70;
    m_balloonLayer->removeAllChildren();
    float y = kTop;
    for (Balloon& balloon : m_balloons) {
        engine::Node* const node = createBalloon(balloon.stamp, balloon.isOwn);
        node->setPosition({38, y});
        // Only a balloon drawn for the first time grows from a tenth of its size; the others would
        // otherwise pop up again at each rebuild.
        if (std::exchange(balloon.isNew, false)) {
            node->setScale(0.1f);
            node->runAction(engine::ScaleTo::create(0.2f, 1));
        }
        m_balloonLayer->addChild(node);
        y -= kStep;
    }
}

// Serves the button and the popup's close button alike. As the button is disabled while the popup
// is open, closing by hand comes from the latter.
void StampChat::togglePopup() {
    SoundManager::playTapSE();
    if (m_popup) {
        closePopup();
        return;
    }
    RZPopupWindow* popup = RZPopupWindow::createDecorationPopup({304, 0});
    popup->addHeight(RZPopupWindow::MARGIN);
    popup->addCloseButton([this] { togglePopup(); });
    popup->addHeight(RZPopupWindow::MARGIN / 2);
    engine::Sprite* box = UtilityForLayout::safeCreateForCCSprite("common_checkbox_bg.png");
    engine::Sprite* check = UtilityForLayout::safeCreateForCCSprite("common_checkbox_check.png");
    check->setPosition({box->getContentSize().width / 2, box->getContentSize().height / 2});
    check->setVisible(m_showsPartners);
    box->addChild(check);
    auto* item = RZMenuItemSprite::create(box);
    // The choice is stored at once, with no need to confirm it. The captured check mark is a child
    // of the box this item shows.
    item->setCallback([this, check] {
        SoundManager::playTapSE();
        m_showsPartners = !m_showsPartners;
        check->setVisible(m_showsPartners);
        PlayerOptions::arePartnersStampsShown.set(m_showsPartners);
    });
    auto* row = engine::Node::create();
    row->setContentSize({240, 24});
    auto* menu = engine::Menu::create({item});
    menu->setPosition({12, 12});
    row->addChild(menu);
    auto* label = RZLabelTTF::createNormalFont(rzresource::quest_global::MULTI_PARTNER_STAMP.get(),
                                               FontCodes::FONT_PATTERN_12);
    label->setAnchorPoint({0, 0.5f});
    label->setPosition({32, 12});
    row->addChild(label);
    popup->addItem(row);
    popup->addHeight(RZPopupWindow::MARGIN / 2);
    popup->addItem(StampPicker::create({280, 220}, ChatStamps::ofBattles().ids(),
                                       [this](int stamp) { pick(stamp); }));
    popup->addHeight(RZPopupWindow::MARGIN);
    popup->resizeHeight();
    popup->setPosition({160, 160});
    // Only the menus at the top can be touched beside it.
    const engine::Rect kOpen{0, 380, 320, 100};
    constexpr int kPriority = RZPopupWindow::DEFAULT_BUTTON_PRIORITY + 50;
    auto* const ground = RZTouchStopLayer::createTouchStopLayer(kPriority);
    ground->setTouchRect(kOpen);
    ground->addChild(popup);
    m_node->addChild(ground);
    m_popup = ground;
}

void StampChat::closePopup() {
    if (m_popup) {
        // The pointer is emptied before the node is removed, so nothing that runs during the
        // removal finds the old popup. The next tick can then enable the button again.
        std::exchange(m_popup, nullptr)->removeFromParent();
    }
}

void StampChat::pick(int stamp) {
    SoundManager::playTapSE();
    ChatStamps::ofBattles().noteUse(stamp);
    // Both conditions are needed: after a victory the stamp is still sent.
    if (hasBattleEnded() && m_run.battle->field.status.teamHp <= 0) {
        // After a defeat the stamp isn't sent: only the player himself sees it.
        m_balloons.push_back({stamp, true, kTicksOfBalloon});
        showBalloons();
    } else {
        // No balloon is made here, as the hub hands out own stamps too, marked as such; adding one
        // would show the stamp twice.
        m_run.partner->sendStamp(stamp);
    }
    // Set for every pick, sent or not. tick() counts it down even while the chat is hidden.
    m_blocked = kTicksBetweenStamps;
    closePopup();
}

}  // namespace Quest
