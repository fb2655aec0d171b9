/*
 * Shows news as a chain of popups: first the player's own fight if he comes from one, then the
 * notices in RaidMemory, until none is left and m_done is called. next takes the first notice of a
 * fresh list each time, so a notice has to be closed in RaidMemory before next is called, or it
 * would come up again. Callbacks carry copies of the notice, because the stored one may be gone by
 * then. Some failed requests break off the chain and hand control to the screen, which asks anew
 * or goes home.
 */
#include "scenes/raid/RaidNews.h"

#include <algorithm>

#include "data/quest/QuestDataManager.h"
#include "db/models/master/world/MstAreaModel.h"
#include "framework/core/TextFormat.h"
#include "scenes/raid/BossRise.h"
#include "scenes/raid/RaidCardPopup.h"
#include "scenes/raid/RaidMemory.h"
#include "scenes/raid/RaidPopups.h"
#include "scenes/raid/RaidRequests.h"
#include "scenes/raid/RaidRules.h"
#include "scenes/raid/RaidScene.h"
#include "text/TaggedName.h"
#include "text/vinclabattle_areaselect.h"
#include "ui/scene/AskServer.h"
#include "ui/util/ScreenGeometry.h"

namespace text = rzresource::vinclabattle_areaselect;
using Kind = RaidNotice::Kind;

namespace {

// Nothing where the master data lack it.
std::optional<QuestInfo> findQuest(int eventQuestId) {
    const QuestInfo quest =
        QuestDataManager::getQuestInfo(MstAreaModel::VINCLA_BATTLE_AREA_ID,
                                       MstVinclaBattleEventQuestModel::getQuestId(eventQuestId));
    return quest.questId == 0 ? std::nullopt : std::optional(quest);
}

}  // namespace

void RaidNews::begin(const RaidVisit& visit, std::function<void(bool)> done) {
    m_done = std::move(done);
    // The same object can begin more than once, so the flag of an earlier round must not linger.
    m_hadNews = false;
    const bool isAfterFight =
        visit.from == RaidVisit::From::Won || visit.from == RaidVisit::From::Lost;
    isAfterFight ? showOwn(visit) : next();
}

// ---- the player's own fight ---------------------------------------------------------------------

void RaidNews::showOwn(const RaidVisit& visit) {
    const RaidState& state = m_screen.getState();
    const RaidCard card = cardOf(visit, state);
    const auto quest = findQuest(card.eventQuestId);
    // Without master data there is no card to show; the chain goes on, and m_hadNews stays as it
    // was.
    if (!quest) {
        next();
        return;
    }
    m_hadNews = true;
    // Only after a win does the boss come back stronger; after other outcomes ok leads straight to
    // the notices.
    const bool rises = card.kind == RaidCard::Kind::Won || card.kind == RaidCard::Kind::SuperWon;
    const auto ok = m_screen.popups().closing(
        [this, card, rises] { rises ? rise(card, [this] { next(); }) : next(); });
    const auto boss =
        std::ranges::find(state.bosses, card.eventQuestId, &Quest::RaidBoss::eventQuestId);
    const uint64_t userBossId = boss == state.bosses.end() ? 0 : boss->userBossId;
    const auto call = m_screen.popups().closing([this, userBossId] { callForHelp(userBossId); });
    auto* const popup = RaidCardPopup::create(card, *quest, {.ok = ok, .call = call});
    showCard(popup, [popup, ok] {
        // Else the back key would close the card before he is asked whether to call for help.
        if (popup->hasButtons()) {
            ok();
        }
    });
}

void RaidNews::callForHelp(uint64_t userBossId) {
    askServer(
        &m_screen,
        [userBossId](RZHttpAgent& agent, AsyncCallback done) {
            RaidRequests::callForHelp(userBossId, agent, std::move(done));
        },
        [this](ASYNC_RESULT result) {
            // Only success goes on to the notices. Any other result leaves the chain here and asks
            // for the raid anew.
            if (result == ASYNC_RESULT_SUCCESS) {
                m_screen.refresh();
                next();
            } else {
                m_screen.askAnew();
            }
        });
}

// ---- notices ------------------------------------------------------------------------------------

void RaidNews::next() {
    // The list is a copy, so the reference to its first notice holds until this method ends, even
    // if RaidMemory changes meanwhile.
    const auto notices = RaidMemory::getInstance().listNotices(m_screen.getState().getEventId());
    if (notices.empty()) {
        // The call may lead to more news, which replace m_done.
        const auto done = m_done;
        done(m_hadNews);
        return;
    }
    m_hadNews = true;
    const RaidNotice& notice = notices.front();
    // A notice that has a popup kind is reported to the server before it is shown, unless that was
    // done already. The rest are shown at once.
    notice.getPopupKind() && notice.told != RaidNotice::Told::Yes ? tell(notice) : show(notice);
}

void RaidNews::tell(const RaidNotice& notice) {
    askServer(
        &m_screen,
        [notice](RZHttpAgent& agent, AsyncCallback done) {
            RaidRequests::tellSeen(notice, agent, std::move(done));
        },
        [this, notice](ASYNC_RESULT result) {
            if (result == ASYNC_RESULT_SUCCESS) {
                // The player's call is over as soon as the server knows that he has seen the
                // outcome, so its times are reset before the popup opens.
                RaidMemory::getInstance().callEnded(notice.eventQuestId);
                show(notice);
            } else if (result == ASYNC_RESULT_IMPORTANT_NEWS) {
                // The notice hasn't been closed, so next comes upon it again once the news are
                // read.
                m_screen.readNews([this] { next(); });
            } else {
                m_screen.goHome();
            }
        });
}

void RaidNews::show(const RaidNotice& notice) {
    // Moves the strip to the quest that the notice is about before its popup opens.
    m_screen.moveTo(notice.eventQuestId);
    switch (notice.kind) {
    case Kind::JoinedAlliance:
        // Takes the first name without a test, so a notice of this kind must bring at least one.
        m_screen.popups().show(RaidPopups::createNotice(
            withName(text::JOIN_ALLIANCE_NOTICE.get(), notice.names.front()),
            [this, notice] { close(notice); }));
        break;
    case Kind::SuperBossBeaten:
    case Kind::Helped: showHelp(notice); break;
    case Kind::NobodyWon:
    case Kind::RanOut: showFailedCall(notice); break;
    case Kind::Thanked: showThanks(notice, 0); break;
    }
}

void RaidNews::showHelp(const RaidNotice& notice) {
    const auto quest = findQuest(notice.eventQuestId);
    // A notice that can't be shown still has to be closed. Calling next alone would pick the same
    // one again without end.
    if (!quest) {
        close(notice);
        return;
    }
    RaidCard card = notice.card;
    // Only the card on display loses the alliance; rise below gets the untouched notice.card.
    if (!RaidMemory::getInstance().getStanding().isMember) {
        card.alliance.clear();
    }
    // The notice is closed only after the boss has risen, so the next popup doesn't cover that
    // show. Giving thanks takes the same way, with a request and a popup in between.
    const auto ok = m_screen.popups().closing(
        [this, notice] { rise(notice.card, [this, notice] { close(notice); }); });
    const auto thanks = m_screen.popups().closing([this, notice] { thank(notice); });
    showCard(RaidCardPopup::create(card, *quest, {.ok = ok, .thank = thanks}), ok);
}

// Whether it counted, only the raid itself can tell.
void RaidNews::thank(const RaidNotice& notice) {
    askServer(
        &m_screen,
        [id = notice.userBossId](RZHttpAgent& agent, AsyncCallback done) {
            RaidRequests::thank(id, agent, std::move(done));
        },
        [this, notice](ASYNC_RESULT result) {
            if (result != ASYNC_RESULT_SUCCESS) {
                // Closed before asking anew, since this branch doesn't pass through close and the
                // notice would otherwise stay in the list.
                RaidMemory::getInstance().closed(notice);
                m_screen.askAnew();
                return;
            }
            m_screen.popups().show(RaidPopups::createThanksSent(
                notice.card.partner, m_screen.getState().event.thanksVinclaPoint,
                [this, notice] { rise(notice.card, [this, notice] { close(notice); }); }));
        });
}

void RaidNews::showFailedCall(const RaidNotice& notice) {
    const auto quest = findQuest(notice.eventQuestId);
    if (!quest) {
        close(notice);
        return;
    }
    const auto& line =
        notice.kind == Kind::NobodyWon ? text::RESCUE_RESULT_NORESCUER : text::RESCUE_RESULT_TIMEUP;
    m_screen.popups().show(
        RaidPopups::createNews(formatText(line.get(), quest->questTitle, quest->difficulty),
                               [this, notice] { close(notice); }));
}

// Calls itself through the ok button for one name after the other. With names A and B, index 0
// shows A, 1 shows B, and 2 closes the notice; an empty list closes it at once.
void RaidNews::showThanks(const RaidNotice& notice, size_t index) {
    if (index >= notice.names.size()) {
        close(notice);
        return;
    }
    const auto ok =
        m_screen.popups().closing([this, notice, index] { showThanks(notice, index + 1); });
    // ok also serves as the way back, so the back key leads to the next name just as the button
    // does.
    showCard(RaidPopups::createThanks(notice.names[index],
                                      m_screen.getState().event.thanksVinclaPoint, ok),
             ok);
}

void RaidNews::close(const RaidNotice& notice) {
    // The order matters: the notice leaves RaidMemory first, so that next finds the one after it.
    RaidMemory::getInstance().closed(notice);
    m_screen.refresh();
    next();
}

// ---- cards --------------------------------------------------------------------------------------

void RaidNews::showCard(engine::Node* card, const Then& back) {
    card->setPosition(UtilityForKorvel::getGameWindowCenter());
    m_screen.popups().show(card, back);
}

// Every path has to end in then, as the chain goes on only through it.
void RaidNews::rise(const RaidCard& card, const Then& then) {
    const RaidState& state = m_screen.getState();
    const RaidEntry* const now = m_screen.findEntry(card.eventQuestId);
    // There is nothing to show if the boss has left the strip, nor for a super boss when the
    // player has just joined.
    if (!now || !now->boss || (now->isSuperBoss() && state.hasJustJoined)) {
        then();
        return;
    }
    m_screen.moveTo(card.eventQuestId);
    engine::Node* const stage = createBossRise(card, *now, state, [this, then] {
        // Takes the finished show off the screen before the next step can open a popup.
        m_screen.showRise(nullptr);
        then();
    });
    // createBossRise may give null; then no show will ever call back, so the chain is continued
    // here.
    stage ? m_screen.showRise(stage) : then();
}
