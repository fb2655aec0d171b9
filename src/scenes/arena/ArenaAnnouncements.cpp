/*
 * Tells the player one arena event after the other. next() takes the first row of the table whose
 * condition holds and calls its method, which shows a popup or film, or skips it if that was told
 * before. When that is done, the method has changed the state behind its condition and calls
 * next() again; when no row is due, the listener's ended() is called. A failed request calls
 * failed() instead and the chain stops there. The conditions read shared data about the season,
 * the player and the settlement, together with flags that last for this visit.
 */
#include "scenes/arena/ArenaAnnouncements.h"

#include <algorithm>
#include <utility>

#include "data/arena/ArenaChange.h"
#include "data/arena/ArenaLessons.h"
#include "data/arena/ArenaPlayer.h"
#include "data/arena/ArenaSeason.h"
#include "data/arena/Settlement.h"
#include "data/deck/ArenaDecks.h"
#include "data/errand/UserErrandDataManager.h"
#include "data/user/HeldTickets.h"
#include "db/models/Rows.h"
#include "db/models/master/arena/MstZurovezEraroStageModel.h"
#include "engine/Actions.h"
#include "scenes/arena/ArenaHomeLessons.h"
#include "scenes/arena/ArenaRewards.h"
#include "scenes/arena/DefencePopups.h"
#include "scenes/arena/SeasonResult.h"
#include "sound/SoundManager.h"
#include "text/zurovez_eraro_top.h"
#include "ui/animation/TapTalk.h"
#include "ui/layout/zurovez_eraro_season_phase_change.h"
#include "ui/popup/DeckWarningPopups.h"
#include "ui/popup/Popup.h"
#include "ui/popup/UtilityForPopup.h"
#include "ui/reward/GiftsLayer.h"
#include "ui/scene/AskServer.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZMenuItemSprite.h"
#include "ui/widgets/RZPopupWindow.h"

namespace layout = rzlayout::zurovez_eraro_season_phase_change;
namespace text = rzresource::zurovez_eraro_top;

namespace {

// This is a reference to the shared object: the methods below clear parts of it once they are
// told.
Settlement& settlement() {
    return Settlement::get(ArenaHome::Arena);
}

}  // namespace

// The first that is due comes next.
const ArenaAnnouncements::Row ArenaAnnouncements::kRows[]{
    {&ArenaAnnouncements::hasEnd, &ArenaAnnouncements::tellEnd},
    {&ArenaAnnouncements::hasSeasonStart, &ArenaAnnouncements::tellSeasonStart, true},
    {&ArenaAnnouncements::hasPhaseStart, &ArenaAnnouncements::tellPhaseStart, true},
    {&ArenaAnnouncements::hasPastDefences, &ArenaAnnouncements::tellPastDefences},
    {&ArenaAnnouncements::isDefenceTooDear, &ArenaAnnouncements::checkDefence},
    {&ArenaAnnouncements::hasDefences, &ArenaAnnouncements::tellDefences},
    {&ArenaAnnouncements::hasInvalidFight, &ArenaAnnouncements::tellInvalidFight},
    {&ArenaAnnouncements::hasLostFight, &ArenaAnnouncements::tellLostFight},
    {&ArenaAnnouncements::hasGifts, &ArenaAnnouncements::tellGifts},
};

// The screen is kept by reference and has to outlive this object.
ArenaAnnouncements::ArenaAnnouncements(RZNormalScene& screen, Listener listener)
    : m_screen(screen), m_listener(std::move(listener)) {}

// This looks at the conditions alone and not at the lesson, so it can be true while next() finds
// nothing that it may tell.
bool ArenaAnnouncements::hasAny() const {
    return std::ranges::any_of(kRows, [this](const Row& row) { return (this->*row.isDue)(); });
}

// While a lesson explains the season, only its start is told, once rivals can be fought.
void ArenaAnnouncements::next() {
    const bool isExplained =
        ArenaLessons::getInstance().get(ArenaLessons::Course::Arena) == ArenaLessons::Step::Five;
    const bool canBegin = ArenaPlayer::getInstance().canFightRivals();
    // With the lesson at step five, a season's end that is due is passed over. A season or phase
    // start is taken if rivals can be fought; otherwise the chain ends at once.
    const auto row = std::ranges::find_if(kRows, [=, this](const Row& each) {
        return (!isExplained || (each.isStart && canBegin)) && (this->*each.isDue)();
    });
    row == std::end(kRows) ? m_listener.ended() : (this->*row->tell)();
}

void ArenaAnnouncements::resume() {
    // Only the way to the deck editor sets the flag. Clearing it here keeps a second call, or a
    // return from some other screen, from starting another chain.
    if (std::exchange(m_isAway, false)) {
        next();
    }
}

int ArenaAnnouncements::getTicketsToShow() const {
    const Settlement& settled = settlement();
    // With 10 tickets held, 2 from a lost fight, 3 from rewards and 1 from gifts, 4 are shown. The
    // fight's tickets count as unseen only while hasFight is set, so the number rises as each part
    // is told. It never falls below zero, even if fewer are held than are still to be told.
    const int unseen = (settled.hasFight ? settled.tickets : 0) +
                       ArenaRewards::countTickets(settled.rewardIds) +
                       ArenaRewards::countTickets(settled.gifts);
    return std::max(0, static_cast<int>(HeldTickets::arenaTickets().count()) - unseen);
}

// ---- the season goes on ----

static bool isDue(const std::set<std::string>& confirmed, ArenaChange::Status status) {
    // A change whose key was confirmed in this visit isn't due again, even if its status stays the
    // same. Without this next() would find the same row for ever. A change with another key is due
    // as usual.
    const ArenaChange& change = ArenaChange::get();
    return change.status == status && !confirmed.contains(change.getKey());
}

bool ArenaAnnouncements::hasEnd() const {
    return isDue(m_confirmed, ArenaChange::Status::SeasonEnd) ||
           isDue(m_confirmed, ArenaChange::Status::PhaseEnd);
}

bool ArenaAnnouncements::hasSeasonStart() const {
    return isDue(m_confirmed, ArenaChange::Status::SeasonStart);
}

bool ArenaAnnouncements::hasPhaseStart() const {
    return isDue(m_confirmed, ArenaChange::Status::PhaseStart);
}

void ArenaAnnouncements::confirmChange() {
    // The change is noted and its key kept before the server answers. After a failure it is
    // therefore not told again in this visit.
    ArenaChange::get().noteTold();
    m_confirmed.insert(ArenaChange::get().getKey());
    askServer(
        &m_screen,
        [](RZHttpAgent& agent, AsyncCallback done) {
            ArenaChange::confirm(agent, std::move(done));
        },
        [this](ASYNC_RESULT result) {
            result == ASYNC_RESULT_SUCCESS ? next() : m_listener.failed();
        });
}

void ArenaAnnouncements::tellEnd() {
    // The popup closes later, when the shared change may be another one, so the callback works on
    // a copy.
    const ArenaChange change = ArenaChange::get();
    const auto told = [this, change] {
        // Only the end of a season brings a new grade; the end of a phase goes straight to its
        // confirmation. The highest grade stays as it is unless the change says that it was
        // beaten.
        if (change.status == ArenaChange::Status::SeasonEnd) {
            ArenaPlayer::Standing& player = ArenaPlayer::getInstance().change();
            player.grade = change.gradeId;
            player.highestGrade = change.isNewHighestGrade ? change.gradeId : player.highestGrade;
            m_listener.gradeChanged();
        }
        confirmChange();
    };
    // If it was told before, the popup is left out, but the grade is still taken over and the
    // receipt still sent.
    change.wasTold() ? told() : m_screen.popups().add(SeasonResult::create(change, told));
}

void ArenaAnnouncements::tellSeasonStart() {
    constexpr float kUntilQuiet = 1;
    // There is no film if the start was told before; then only the confirmation is left to do.
    ResultFilm* const film =
        ArenaChange::get().wasTold()
            ? nullptr
            : ResultFilm::create({.file = layout::S_SEASON_START.getFilename(),
                                  .button = UtilityForLayout::createRZMenuItemSpriteFromRZLayout(
                                      layout::P_CLOSE_BUTTON)},
                                 [this] {
                                     SoundManager::setVolumeBGM(SoundManager::STANDARD_VOLUME);
                                     confirmChange();
                                 });
    if (!film) {
        confirmChange();
        return;
    }
    // The music keeps its volume for one second and then sinks to half while the film goes on. The
    // film's callback above brings it back.
    film->runAction(
        engine::Sequence::create({engine::Delay::create(kUntilQuiet), engine::Call::create([] {
                                      SoundManager::setVolumeBGM(SoundManager::STANDARD_VOLUME / 2);
                                  })}));
    m_screen.popups().add(film);
}

void ArenaAnnouncements::tellPhaseStart() {
    using Stage = MstZurovezEraroStageModel;
    const rzlayout::Layout* const films[]{&layout::S_PHASE_START_01, &layout::S_PHASE_START_02,
                                          &layout::S_PHASE_START_03, &layout::S_PHASE_START_04,
                                          &layout::S_PHASE_START_05};
    const ArenaChange& change = ArenaChange::get();
    // A stage that isn't found gives 0, which the check below turns away.
    const int stageNum =
        findRows<Stage>(Stage::ServerId == change.currentStageId).first(&Stage::stageNum, 0);
    // Stage numbers begin at 1 and the array at 0, so stage 3 plays films[2], S_PHASE_START_03. A
    // number outside 1 to 5 has no film, but the change must be confirmed all the same, or the
    // chain would stand still.
    if (change.wasTold() || stageNum < 1 || stageNum > std::ssize(films)) {
        confirmChange();
        return;
    }
    RZTouchStopLayer* const cover =
        RZTouchStopLayer::createBlackTouchStopLayer(TouchPriority::POPUP);
    // The talk is a child of the cover, so removing the cover takes both away before the next
    // announcement can come.
    const auto end = [this, cover] {
        cover->removeFromParent();
        confirmChange();
    };
    TapTalk* const talk = TapTalk::create(films[stageNum - 1]->getFilename(), end,
                                          {.tapped = [] { SoundManager::playTapSE(); }});
    cover->addChild(talk);
    m_screen.popups().add(cover);
}

// ---- the defence crews ----

bool ArenaAnnouncements::hasPastDefences() const {
    // Won defences belong either to an earlier stage or to the present one, and this condition and
    // hasDefences() divide them by that. They are never both due, and one collection settles
    // either.
    const ArenaDefences& defences = ArenaPlayer::getInstance().get().defences;
    return !m_areDefencesCollected && defences.hasWon() &&
           defences.stageId != ArenaSeason::getInstance().getStageId();
}

bool ArenaAnnouncements::hasDefences() const {
    const ArenaDefences& defences = ArenaPlayer::getInstance().get().defences;
    return !m_areDefencesCollected && defences.hasWon() &&
           defences.stageId == ArenaSeason::getInstance().getStageId();
}

void ArenaAnnouncements::tellPastDefences() {
    const ArenaDefences& defences = ArenaPlayer::getInstance().get().defences;
    // True means that the player has seen this before, so that collectDefences() leaves out the
    // ticket popup as well.
    if (defences.wasTold()) {
        collectDefences(true);
        return;
    }
    m_screen.popups().show(
        DefencePopups::createForPast(defences, [this] { collectDefences(false); }));
}

void ArenaAnnouncements::tellDefences() {
    const ArenaDefences& defences = ArenaPlayer::getInstance().get().defences;
    const bool wasTold = defences.wasTold();
    ResultFilm* const film = wasTold ? nullptr
                                     : ResultFilm::create(DefencePopups::createFilm(defences),
                                                          [this] { collectDefences(false); });
    // Without a film the collection begins at once. It gets wasTold and not simply true, so that
    // the tickets are still announced if they were not told before.
    film ? m_screen.popups().add(film) : collectDefences(wasTold);
}

void ArenaAnnouncements::collectDefences(bool isTold) {
    // The count of tickets is needed after the request, which may change the player's data, so a
    // copy is taken first.
    const ArenaDefences defences = ArenaPlayer::getInstance().get().defences;
    defences.noteTold();
    // Set before the request, so that neither row for defences comes up again in this visit,
    // whatever the server answers.
    m_areDefencesCollected = true;
    const auto tell = [this, isTold, tickets = defences.tickets](ASYNC_RESULT result) {
        if (result != ASYNC_RESULT_SUCCESS) {
            m_listener.failed();
            return;
        }
        // The button is brought up to date in any case of success; the popup follows only for
        // tickets that are new to the player.
        m_listener.ticketsChanged();
        if (isTold || tickets <= 0) {
            next();
            return;
        }
        RewardPopupContent popup =
            RewardPopupContent::of(Reward(QuestResult::REWARD_ARENA_TICKET, tickets));
        popup.titleAnimation = "saisyujima_pop_title_finish_accept.ssd";
        popup.banner.clear();
        GiftsLayer::tell(m_screen, {popup}, {}, [this] { next(); });
    };
    askServer(
        &m_screen,
        [](RZHttpAgent& agent, AsyncCallback done) {
            ArenaPlayer::getInstance().collectDefences(agent, std::move(done));
        },
        tell);
}

bool ArenaAnnouncements::isDefenceTooDear() const {
    // The flag is tested first, so the crew is looked at until its one check of the visit has
    // begun and not after that.
    return !m_isDefenceChecked && ArenaDecks::getInstance()
                                      .getActiveDeck(ArenaKind::Defence)
                                      .isTooDear(ArenaKind::Defence);
}

// The server takes out members who are too dear, so the crew is fetched anew first.
void ArenaAnnouncements::checkDefence() {
    m_isDefenceChecked = true;
    const auto request = [](RZHttpAgent& agent, AsyncCallback done) {
        ArenaDecks& decks = ArenaDecks::getInstance();
        // Only the active defence crew is fetched, by its position among all decks.
        const size_t active = decks.getActive(ArenaKind::Defence);
        decks.fetch({ArenaDecks::getPosition(ArenaKind::Defence, active)}, agent, std::move(done));
    };
    askServer(&m_screen, request, [this](ASYNC_RESULT result) {
        // The cost isn't tested again here: the fetched crew may already lack the members who were
        // too dear, and the player should still hear of it.
        result == ASYNC_RESULT_SUCCESS ? offerDefence() : m_listener.failed();
    });
}

void ArenaAnnouncements::offerDefence() {
    // There are two ways on. Editing leaves the chain at rest, with the flag set before the
    // listener opens the other screen, until resume() takes it up. Closing goes on at once.
    const auto edit = m_screen.popups().closing([this] {
        m_isAway = true;
        m_listener.editDefence();
    });
    const auto close = m_screen.popups().closing([this] { next(); });
    m_screen.popups().show(UtilityForPopup::createZurovezEraroDeckCostOverPopup(
                               edit, close, ScreenPopups::BUTTON_PRIORITY),
                           close);
}

// ---- fights that he left ----

bool ArenaAnnouncements::hasInvalidFight() const {
    return settlement().isInvalid;
}

void ArenaAnnouncements::tellInvalidFight() {
    const auto close = m_screen.popups().closing([this] {
        // Cleared before next(), which would otherwise find this row due and open the same popup
        // again.
        settlement().isInvalid = false;
        next();
    });
    m_screen.popups().show(UtilityForPopup::createDetailPopup(text::MAINTE_BATTLE_INVALID_POP_TITLE,
                                                              text::MAINTE_BATTLE_INVALID_POP_BODY,
                                                              close, ScreenPopups::BUTTON_PRIORITY),
                           close);
}

bool ArenaAnnouncements::hasLostFight() const {
    return settlement().hasFight;
}

void ArenaAnnouncements::tellLostFight() {
    const auto closed = [this] {
        // The order matters: getTicketsToShow() holds back the fight's tickets while hasFight is
        // set, so it must be cleared before the listener asks for the number. It also ends this
        // row before next() searches again.
        settlement().hasFight = false;
        m_listener.ticketsChanged();
        next();
    };
    const bool isOfPresentPhase = settlement().stageId == ArenaSeason::getInstance().getStageId();
    m_screen.popups().show(DefencePopups::createForLoss(settlement(), isOfPresentPhase, closed));
    explainLostFight(m_screen);
}

// Errands that have opened are told with them, or alone.
bool ArenaAnnouncements::hasGifts() const {
    const UserErrandDataManager& errands = UserErrandDataManager::getInstance();
    // Any one of four things is enough: rewards, gifts, a completed errand grade or newly opened
    // errands. The flag is needed because the errands are not reset here and could stay due after
    // they were told.
    return !m_areGiftsTold && (!settlement().rewardIds.empty() || !settlement().gifts.empty() ||
                               errands.getCompletedErrandGrade() != ERRAND_GRADE_NONE ||
                               !errands.getNewUnlockedErrands().errandIds.empty());
}

void ArenaAnnouncements::tellGifts() {
    m_areGiftsTold = true;
    GiftsLayer::tell(m_screen, ArenaRewards::challenges(settlement().rewardIds), settlement().gifts,
                     [this] {
                         // The settlement is emptied before the listener counts the tickets, so
                         // that those from rewards and gifts are no longer held back. Nothing
                         // untold is lost by this, because the rows for an invalid and a lost
                         // fight stand earlier in the table and were dealt with before this one
                         // could be reached.
                         settlement() = {};
                         m_listener.ticketsChanged();
                         next();
                     });
}
