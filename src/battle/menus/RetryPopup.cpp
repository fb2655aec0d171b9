/*
 * Lets a beaten party go on for a payment or give up, as a run of statuses that are kept in the
 * battle's quest data. A yes to the main question leads to pay(), which only marks the payment as
 * wanted. tick() then waits for the partner hub's request and calls confirm(), which fetches a
 * payment id, or execute(), which uses one already held. That id lies in continueState.value,
 * where a negative number means none. Failures lead back to a question, and the popup ends itself
 * after the revival or when the partner has left.
 */
#include "battle/menus/RetryPopup.h"

#include "battle/actors/Battle.h"
#include "battle/actors/BattleSave.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/flow/QuestLogic.h"
#include "battle/flow/Saving.h"
#include "battle/menus/BattleMenu.h"
#include "battle/menus/BattlePopups.h"
#include "battle/partner/PartnerHub.h"
#include "battle/rules/FellowScores.h"
#include "battle/rules/TurnLimit.h"
#include "battle/run/BattleEvents.h"
#include "battle/run/BattleRun.h"
#include "battle/run/EventManager.h"
#include "data/boardgame/BoardRecord.h"
#include "data/quest/QuestRequests.h"
#include "data/user/UserDataManager.h"
#include "db/models/master/world/MstAreaModel.h"
#include "engine/Actions.h"
#include "sound/SoundManager.h"
#include "text/quest.h"
#include "ui/animation/UIAnimation.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/scene/AskServer.h"
#include "ui/scene/RZScene.h"
#include "ui/widgets/RZPopupWindow.h"

namespace Quest {
namespace {

constexpr engine::Point kStage{160, 365};
// Makes room for the sign that the turns have run out.
constexpr float kStageRaise = 15;
constexpr float kPaymentDelay = 0.2f;

engine::Node* createStageLabel(const Battle& battle) {
    // Without a current wave the count starts at 0. In the second of three waves the text ends in
    // "2/3".
    const int wave = battle.wave() ? battle.wave()->number : 0;
    const std::string text = rzresource::quest::PAUSE_MENU_TEXT_BATTLE.get() +
                             std::to_string(wave) + "/" + std::to_string(battle.quest.waves.size());
    auto* label = RZLabelTTF::createNormalFont(text, FontCodes::FONT_PATTERN_21);
    // A turnLimit of 0 means that there is no limit, so turnsLeft() isn't even asked. With the
    // turns used up, the label's y goes from 365 to 380.
    const bool isOutOfTurns = battle.quest.turnLimit > 0 && turnsLeft(battle) == 0;
    label->setPosition(kStage + engine::Point{0, isOutOfTurns ? kStageRaise : 0});
    return label;
}

bool hasJewels() {
    return UserDataManager::getInstance().createUserData().getMagicStone() > 0;
}

}  // namespace

RetryPopup::RetryPopup(BattleRun& run)
    : BaseScreenElement(run),
      m_title(createMenuTitle(run, rzresource::quest::ASK_CONTINUE)),
      m_wait(run.waits->hold(Wait::Menu)) {
    auto* node = engine::Node::create();
    node->addChild(m_title);
    node->addChild(createStageLabel(*run.battle));
    place(node, ScreenDepth::Menu);
    UIAnimation::slidIn(m_title, UIAnimation::kLocationLeft);

    // Read before show() can overwrite it. A battle saved as Continuing was left in the middle of
    // a payment, which goes on at once without asking again.
    const bool isInterrupted = status() == Status::Continuing;
    if (!mayPayToGoOn(*run.battle)) {
        show(Status::GivingUp);
    } else if (isInterrupted) {
        pay();
    } else {
        show(Status::Asking);
    }
}

RetryPopup::Status RetryPopup::status() const {
    return static_cast<Status>(m_run.battle->quest.continueState.popupStatus);
}

void RetryPopup::setStatus(Status status) {
    // Written straight into the quest data, so the next full save of the battle carries it. The
    // title is seen with the four statuses that put a question to the player, and hidden while a
    // payment runs or the defeat tip is up.
    m_run.battle->quest.continueState.popupStatus = static_cast<int>(status);
    m_title->setVisible(status == Status::Asking || status == Status::ShortOfJewels ||
                        status == Status::ConfirmFailed || status == Status::Declined);
}

// The old window leaves before the new one comes, so there is at most one. Null just clears the
// place, as during a payment.
void RetryPopup::replaceWindow(RZPopupWindow* window, bool slides) {
    if (m_window) {
        m_window->removeFromParent();
    }
    m_window = window;
    if (window) {
        m_node->addChild(window);
        slides ? UIAnimation::slidIn(window, UIAnimation::kLocationLeft)
               : UIAnimation::showPopup(window);
    }
}

void RetryPopup::show(Status status) {
    setStatus(status);
    // Each window takes one answer: yes() and no() use this up, and the next show() grants it
    // again. A second tap therefore does nothing, also during the short delay before the payment.
    m_mayAnswer = true;
    const Battle& battle = *m_run.battle;
    const auto accept = [this] { yes(); };
    const auto refuse = [this] { no(); };
    switch (status) {
    case Status::Asking: replaceWindow(createContinuePopup(battle, accept, refuse), true); break;
    case Status::ShortOfJewels: replaceWindow(createShopPopup(accept), false); break;
    case Status::ConfirmFailed:
    case Status::Declined: replaceWindow(createGiveUpPopup(battle, accept, refuse), false); break;
    case Status::GivingUp: replaceWindow(createDefeatTip(battle, accept), false); break;
    default: replaceWindow(nullptr, false); break;
    }
}

void RetryPopup::yes() {
    if (!std::exchange(m_mayAnswer, false)) {
        return;
    }
    SoundManager::playTapSE();
    switch (status()) {
    case Status::Asking:
        // The last jewel may have gone for a payment that was interrupted.
        if (!hasJewels() && m_run.battle->quest.continueState.value < 0) {
            show(Status::ShortOfJewels);
            break;
        }
        SoundManager::playVOICE("korvel_voice_r09.ogg");
        // The popup may be gone when the delay is over, which is why the call is bound to its
        // life.
        m_node->runAction(
            engine::Sequence::create({engine::Delay::create(kPaymentDelay),
                                      engine::Call::create(whileAlive(this, [this] { pay(); }))}));
        break;
    case Status::ShortOfJewels:
        visit(ScreenEntries::jewelShop, {this, &RetryPopup::askAgain});
        break;
    case Status::ConfirmFailed:
    case Status::Declined:
        // The partner doesn't wait until the tip is read.
        if (m_run.partner) {
            m_run.partner->sendEnd();
        }
        show(Status::GivingUp);
        break;
    case Status::GivingUp: m_run.logic->abandon(BattleEnd::Fallen); break;
    default: break;
    }
}

void RetryPopup::no() {
    if (!std::exchange(m_mayAnswer, false)) {
        return;
    }
    SoundManager::playTapSE();
    // A first no leads to the give-up window, whose own no leads back to the question. Giving up
    // thus takes a no followed by a yes.
    show(status() == Status::Asking ? Status::Declined : Status::Asking);
}

bool RetryPopup::message(const Message& message) {
    if (message.kind != Message::Kind::BackKey) {
        return false;
    }
    // Popups with a single button take the back key as that.
    const bool hasNo = status() != Status::ShortOfJewels && status() != Status::GivingUp;
    hasNo ? no() : yes();
    // The key counts as handled even when no answer is being taken, as during a payment.
    return true;
}

void RetryPopup::visit(const ScreenEntry<const FastDelegate0&>& entry, const FastDelegate0& back) {
    RZSceneBase* const screen = RZScene<RZSceneBase>::current();
    // If the screen can't be opened, nobody would come back from it to ask again, so the question
    // returns right here.
    if (!screen || !screen->pushScene(entry.create(back))) {
        askAgain();
    }
}

void RetryPopup::tick() {
    // The player is back from the news, also when they couldn't be fetched.
    if (status() == Status::ReadingNews) {
        askAgain();
    }
    const PartnerHub* const partner = m_run.partner.get();
    // The partner hub has to finish its request first, since whether the partner has left is
    // judged by its result. Without a partner the payment goes on at the next tick.
    if (!m_isPaying || (partner && partner->isRequesting())) {
        return;
    }
    // Cleared before the next step, or each further tick would send the request again.
    m_isPaying = false;
    if (partner && partner->hasPartnerLeft()) {
        end();
        m_run.logic->enter(DirectorState::CoopPartnerRetire);
    } else {
        // A value of -1 needs a new id from confirm(). An id such as 52, kept from an earlier
        // attempt, goes straight to execute(), so that attempt is finished and no second payment
        // is begun.
        m_run.battle->quest.continueState.value < 0 ? confirm() : execute();
    }
}

// ---- the payment ----

void RetryPopup::pay() {
    // Nothing is sent yet: tick() takes over from m_isPaying. Answers are refused until the next
    // show().
    m_mayAnswer = false;
    replaceWindow(nullptr, false);
    m_isPaying = true;
    // The partner may have left while the player was thinking.
    if (m_run.partner) {
        m_run.partner->lookForPartner();
    }
}

void RetryPopup::confirm() {
    // The battle is saved before the status changes. If it was Asking, the save still says so, and
    // no id has been received that could be lost.
    saveBattle(m_run, SaveWay::Now);
    setStatus(Status::Continuing);
    askServer(m_node, QuestRequests::confirmContinueQuest,
              [this](ASYNC_RESULT result, int64_t id) { confirmed(result, id); });
}

void RetryPopup::confirmed(int result, int64_t transactionId) {
    int64_t& payment = m_run.battle->quest.continueState.value;
    if (result == ASYNC_RESULT_IMPORTANT_NEWS) {
        // No return callback is given, because tick() notices ReadingNews and asks again.
        setStatus(Status::ReadingNews);
        visit(ScreenEntries::importantNews, {});
        return;
    }
    if (result == ASYNC_RESULT_SUCCESS) {
        payment = transactionId;
        // The id must be saved before execute() uses it. If saving fails, the id is dropped and
        // the player sees the window for a failed confirmation.
        if (savePayment(false)) {
            execute();
            return;
        }
        // After a restart nobody would know of the payment, and he would pay again.
        payment = -1;
    }
    show(Status::ConfirmFailed);
    // Comes after show(), so that a full save holds ConfirmFailed together with the negative
    // value.
    savePayment(false);
}

void RetryPopup::execute() {
    setStatus(Status::Continuing);
    // The id is read when the request is built, from the quest data itself and not from a copy.
    const auto request = [&quest = m_run.battle->quest](RZHttpAgent& agent, auto done) {
        QuestRequests::executeContinueQuest(quest.continueState.value, quest.userQuestId, agent,
                                            done);
    };
    askServer(m_node, request, [this](ASYNC_RESULT result) { executed(result); });
}

void RetryPopup::executed(int result) {
    QuestData& quest = m_run.battle->quest;
    if (result != ASYNC_RESULT_SUCCESS) {
        // Where nobody knows whether he has paid, the next yes asks for the same payment.
        if (result != ASYNC_RESULT_UNEXPECTED) {
            quest.continueState.value = -1;
        }
        show(Status::Asking);
        savePayment(false);
        return;
    }
    // The next save comes with the new turn: until then the saved one knows that this was paid.
    savePayment(true);
    // Has to come after savePayment(true), which stores the id. From here on the battle in memory
    // holds no payment, and a later defeat needs a new one.
    quest.continueState.value = -1;
    resetScores(*m_run.battle);
    ++m_run.battle->progress.continues;
    m_run.battle->progress.turnsSinceContinue = 0;
    // A limit of 3 becomes 2, while zero or less stays as it is.
    if (quest.continueLimit > 0) {
        --quest.continueLimit;
    }
    if (MstAreaModel::isMapGameQuest(quest.areaId)) {
        BoardRecord::getInstance().endBattleEffects();
        quest.mapGameEffect.effects.clear();
    }
    setStatus(Status::Continued);
    // The revival is announced once scores, counters and effects have been reset, so those who
    // hear of it find the new values.
    m_run.events->send(Revival{Revival::Way::Anew});
    end();
}

// A battle for two comes back to the beginning of its turn, where nobody has fallen yet. Should the
// party fall again, what was paid raises it; before that he is asked once more.
bool RetryPopup::savePayment(bool isPaid) const {
    const Battle& battle = *m_run.battle;
    // Battles for one, and those that aren't kept, are saved whole, with the status they have now.
    // A kept battle for two stores just the id and a status chosen here.
    if (!battle.isCoop() || !m_run.isKept) {
        return saveBattle(m_run, SaveWay::Now);
    }
    // For a paid id of 52 this keeps 52 with Continuing, and the next popup goes on to execute()
    // without a question. An unpaid one is kept with Asking.
    const Status next = isPaid ? Status::Continuing : Status::Asking;
    return keepCoopPayment({battle.quest.continueState.value, static_cast<int>(next)});
}

}  // namespace Quest
