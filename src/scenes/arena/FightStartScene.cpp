/*
 * Leads a player into an arena fight, or back into one that was kept. The free functions load the
 * kept record, ask the server whether it still knows that fight, and then either run the caller's
 * "then" or turn to the kept fight. The scene goes from open() through show(), learnLesson() and
 * reportLesson() to fight(), and where the server is asked, the next step starts from its answer.
 * The steps share m_underWay, which the answer to the opening replaces. A filled report marks a
 * fight as decided: it skips the fighting and goes straight to its result.
 */
#include "scenes/arena/FightStartScene.h"

#include "data/arena/ArenaLessons.h"
#include "data/arena/FightKind.h"
#include "data/arena/FightReport.h"
#include "db/models/master/arena/MstZurovezEraroGpModel.h"
#include "engine/Actions.h"
#include "framework/json/ServerObject.h"
#include "scenes/arena/FightResultScene.h"
#include "scenes/arena/MatchKind.h"
#include "scenes/arena/PartyConfirmScene.h"
#include "scenes/arena/PartyResultScene.h"
#include "scenes/arenafight/FightScene.h"
#include "text/common.h"
#include "text/initialize.h"
#include "ui/popup/Popup.h"
#include "ui/scene/AskServer.h"
#include "ui/scene/NewsFirst.h"
#include "ui/scene/ScreenEntries.h"

namespace {

// Handed to openFight() as the test of a description: one that can't be read, or whose battleId is
// 0, doesn't count as a fight.
bool canBeFought(const std::string& description) {
    const auto fight = arenafight::FightDescription::read(description);
    return fight && fight->battleId != 0;
}

// How eager the opponent's captain is.
std::array<int, 3> readPercentages(int64_t eventId) {
    const auto event = MstZurovezEraroGpModel::createZurovezEraroGpModel(eventId);
    const JsonTree tree(event ? event->opponentBurstRatesJson.value() : "");
    const ServerObject rates(tree);
    return {static_cast<int>(rates.integer("A")), static_cast<int>(rates.integer("B")),
            static_cast<int>(rates.integer("C"))};
}

// Outside of a match the fight number, the wins and the percentages keep the defaults of
// FightMode.
arenafight::FightMode modeOf(const FightUnderWay& underWay) {
    arenafight::FightMode mode{.game = MatchKind::of(underWay.fight.getType()).mode};
    if (const auto& match = underWay.match) {
        mode.fightNumber = match->fight;
        // A lost fight counts as a win of the other side, so after won, lost, won the wins stand
        // at 2 to 1.
        mode.wins.own = match->count(GrandPartyMatch::WON);
        mode.wins.other = match->count(GrandPartyMatch::LOST);
        mode.percentages = readPercentages(match->eventId);
    }
    return mode;
}

// A trail's bonuses make a crew stronger than it was at home.
int ownPowerOf(const ArenaFightRecord& fight) {
    if (fight.getType() != FightType::Trail) {
        return fight.ownPower;
    }
    // The strength with bonuses stands in the description, under "ally". A
    // "before_battle_strength" of 0 means there is none to use, and the record's power counts.
    // With 900 before, 1200 now and 900 in the record, the result is 1200.
    const JsonTree description(fight.description);
    const ServerObject own = ServerObject(description).object("ally");
    return own.integer("before_battle_strength") != 0
               ? static_cast<int>(own.integer("battle_strength"))
               : fight.ownPower;
}

// The player's crews fight in the order he gave them, so their powers are looked up through
// "order"; the rival's are listed by fight already. With an order of 2, 0, 1, the fight with index
// 0 takes ownPowers[2] and rivalPowers[0].
arenafight::PerTeam<int> powersOf(const FightUnderWay& underWay) {
    const auto& match = underWay.match;
    return match ? arenafight::PerTeam<int>{match->ownPowers[match->order[match->fight]],
                                            match->rivalPowers[match->fight]}
                 : arenafight::PerTeam<int>{ownPowerOf(underWay.fight), underWay.fight.otherPower};
}

RZSceneBase* createResult(const FightUnderWay& underWay, bool isRepeated = false) {
    if (underWay.match) {
        // The match is copied because it is const here, and the copy takes over the fight as it
        // stands now, with its report. Without that the result would work with the match's older
        // openFight.
        GrandPartyMatch match = *underWay.match;
        match.openFight = underWay.fight;
        return new PartyResultScene(match, isRepeated);
    }
    return new FightResultScene(underWay.fight, isRepeated);
}

RZSceneBase* createHome() {
    return ScreenEntries::home.create(ScreenEntries::CREATE_FROM_SCREEN);
}

// What is kept of a fight or a match.
struct KeptFight {
    FightType type;
    int64_t number;
    bool isDecided;
    std::function<RZSceneBase*()> create;
    std::function<void()> forget;
};

// "create" doesn't hand the record over, as ResumedFightScene loads it again by itself. Whoever
// changes the record in between changes what is resumed.
KeptFight keptOf(const ArenaFightRecord& fight) {
    return {fight.getType(), fight.number, !fight.report.empty(),
            [] { return new ResumedFightScene; }, ArenaFightRecord::clear};
}

// "goOn" follows unless the server knows nothing of it any more.
void lookForIt(RZNormalScene& screen, const KeptFight& kept, const std::function<void()>& then,
               const std::function<void(SessionState)>& goOn) {
    // A fight without a number can't be asked about, and a decided one still has its report to
    // send, so both count as existing without a request. "kept" is captured by value, because the
    // answer may come after the caller has returned.
    const auto ask = [kept](RZHttpAgent& agent, SessionCallback done) {
        kept.number == 0 || kept.isDecided
            ? done(agent, SessionState::Exists)
            : fightStillExists(kept.type, kept.number, agent, std::move(done));
    };
    askServer(&screen, ask, [kept, then, goOn](SessionState state) {
        if (state == SessionState::Gone) {
            // Forgotten before "then" runs, since "then" may begin a new fight whose record would
            // otherwise be wiped here.
            kept.forget();
            then();
        } else {
            // This gets every state but Gone, so the callers have to expect a failed request as
            // well as Exists.
            goOn(state);
        }
    });
}

void goOnFirst(RZNormalScene& screen, const KeptFight& kept, const std::function<void()>& then) {
    // No choice is offered here: a fight that exists is gone on with. With any other state the
    // player is sent home and the record stays, so that the question comes up again next time.
    lookForIt(screen, kept, then, [&screen, create = kept.create](SessionState state) {
        if (state == SessionState::Exists) {
            screen.popups().showNotice(rzresource::initialize::PIRATES_BATTLE_DATA_FOUND,
                                       [&screen, create] { screen.topScene(create()); });
        } else {
            screen.topScene(createHome());
        }
    });
}

// The kept fight is lost only as the new one's record takes its place. Who wants neither stays on
// his screen.
void askToGoOn(RZNormalScene& screen, const KeptFight& kept, const std::function<void()>& then) {
    using namespace rzresource::initialize;
    const auto ask = [&screen](const std::string& question, std::function<void()> yes,
                               std::function<void()> no) {
        screen.popups().show({.title = PIRATES_BATTLE_DATA_FOUND,
                              .rows = {PopupRow::boxed(question)},
                              .buttons = {Popup::yes(std::move(yes)), Popup::no(std::move(no))}});
    };
    // A yes to the first question resumes the kept fight, and a no leads to the second. There a
    // yes runs "then", and a no does nothing. "ask" is copied into the callback, as this function
    // has returned long before the second question.
    ask(
        PIRATES_BATTLE_DATA_FOUND_CONTINUE,
        [&screen, create = kept.create] { screen.topScene(create()); },
        [ask, then] { ask(PIRATES_BATTLE_DATA_WILL_BE_LOST, then, {}); });
}

}  // namespace

void whenNoFightWaits(RZNormalScene& screen, std::function<void()> then) {
    const auto fight = ArenaFightRecord::load();
    fight ? goOnFirst(screen, keptOf(*fight), then) : then();
}

void beforeNewFight(RZNormalScene& screen, std::function<void()> then) {
    const auto fight = ArenaFightRecord::load();
    if (!fight) {
        then();
        return;
    }
    const KeptFight kept = keptOf(*fight);
    // The state is ignored on purpose of the choice: even if the server gave no clear answer, the
    // player may still decide between the two fights.
    lookForIt(screen, kept, then, [=, &screen](SessionState) { askToGoOn(screen, kept, then); });
}

void whenNoMatchWaits(RZNormalScene& screen, std::function<void()> then) {
    const auto match = GrandPartyMatch::load();
    if (!match) {
        then();
        return;
    }
    // A match counts as decided by the report of its open fight, and it is asked about by its
    // match's number, not by the fight's.
    goOnFirst(
        screen,
        {FightType::GrandParty, match->matchId, !match->openFight.report.empty(),
         [] { return ScreenEntries::resumedGrandPartyMatch.create(); }, GrandPartyMatch::forget},
        then);
}

// If nothing is kept, an empty record stands in, and open() checks isValid() before it asks the
// server for anything.
ResumedFightScene::ResumedFightScene()
    : FightStartScene({.fight = ArenaFightRecord::load().value_or(ArenaFightRecord())}, true) {}

void FightStartScene::initAppearance() {
    // The fight uncovers the screen.
    getBaseLayer()->addChild(UtilityForScene::createBlackBackground(1));
    // A scene can't be left while it is made.
    runAction(engine::Call::create([this] { open(); }));
}

void FightStartScene::open() {
    if (!m_underWay.fight.isValid()) {
        topScene(createHome());
        return;
    }
    askServer(
        this,
        [this](RZHttpAgent& agent,
               std::function<void(RZHttpAgent&, FightOpening, const FightUnderWay&)> done) {
            openFight(m_underWay, canBeFought, agent, std::move(done));
        },
        [this](FightOpening result, FightUnderWay underWay) {
            // Stored before show() is called, which reads the type, the match and the report from
            // it.
            m_underWay = std::move(underWay);
            show(result);
        });
}

void FightStartScene::show(FightOpening result) {
    // The callbacks below hold on to this kind until the notice is closed, so it has to outlive
    // this call.
    const MatchKind& kind = MatchKind::of(m_underWay.fight.getType());
    const auto leaveFor = [this](std::function<RZSceneBase*()> create) {
        popups().showNotice(rzresource::common::UNEXPECTED_ERROR.get(),
                            [this, create = std::move(create)] { topScene(create()); });
    };
    switch (result) {
    case FightOpening::Open:
        learnLesson([this] {
            // A filled report means that the fight was over before the scene opened, so its result
            // is shown as a repeated one. Fighting again would replace a result that has already
            // been kept.
            m_underWay.fight.report.empty()
                ? reportLesson()
                : static_cast<void>(topScene(createResult(m_underWay, true)));
        });
        break;
    case FightOpening::Refused: leaveFor([&kind] { return kind.createHome(); }); break;
    case FightOpening::Unreadable:
        // A fight within a match leads to the game's home, a single one to the home of its own
        // kind.
        m_underWay.match ? leaveFor(createHome) : leaveFor([&kind] { return kind.createHome(); });
        break;
    case FightOpening::NewsFirst:
        // open() is handed over so that the opening can begin anew after the news. If there is
        // nothing to read, the way leads home instead of asking again.
        if (!readNewsFirst(*this, ASYNC_RESULT_IMPORTANT_NEWS, {this, &FightStartScene::open})) {
            topScene(createHome());
        }
        break;
    case FightOpening::Unreachable: topScene(createHome()); break;
    }
}

// After a start of the game the lesson's step isn't known yet, and of a resumed fight it may be
// over: to tell that again would be refused each time. The fight goes on without it, too.
void FightStartScene::learnLesson(const std::function<void()>& then) {
    ArenaLessons& lessons = ArenaLessons::getInstance();
    // Step Zero stands for a step that isn't known yet. A new rival's fight at step RivalFight
    // goes on at once, while a resumed one at the same step asks the server first, unless all
    // lessons are done.
    if (m_underWay.fight.getType() != FightType::Rival || ArenaLessons::areAllDone() ||
        (!m_isResumed && lessons.get(ArenaLessons::Course::Arena) != ArenaLessons::Step::Zero)) {
        then();
        return;
    }
    askServer(
        this,
        [&lessons](RZHttpAgent& agent, AsyncCallback done) {
            lessons.fetch(agent, std::move(done));
        },
        [then](ASYNC_RESULT) { then(); });
}

// The first rival's match ends a lesson. If that can't be told, it goes on from the arena's home.
void FightStartScene::reportLesson() {
    ArenaLessons& lessons = ArenaLessons::getInstance();
    // Relies on learnLesson() having run before, as the step is read from the lessons without a
    // request.
    if (m_underWay.fight.getType() != FightType::Rival ||
        lessons.get(ArenaLessons::Course::Arena) != ArenaLessons::Step::RivalFight) {
        fight();
        return;
    }
    askServer(
        this,
        [&lessons](RZHttpAgent& agent, AsyncCallback done) {
            lessons.finishStep(ArenaLessons::Course::Arena, agent, std::move(done));
        },
        [this](ASYNC_RESULT result) {
            result == ASYNC_RESULT_SUCCESS
                ? fight()
                : static_cast<void>(topScene(MatchKind::of(FightType::Rival).createHome()));
        });
}

void FightStartScene::fight() {
    // The callbacks below run when this scene has been left, so they hold no pointer to it. They
    // share one copy of the fight instead: the report that "decided" writes there is the one that
    // "next" passes on.
    const auto underWay = std::make_shared<FightUnderWay>(m_underWay);
    const FightType type = underWay->fight.getType();
    topScene(new arenafight::FightScene(
        {.description = underWay->fight.description,
         .mode = modeOf(*underWay),
         .powers = powersOf(*underWay),
         .isResumed = m_isResumed,
         .isLesson = underWay->fight.isWithLentCrew(),
         // From now on only the report goes out again.
         .decided =
             [underWay, type](const FightResult& result, bool wasSkipped) {
                 // From here on show() and keptOf() take the fight as decided. It is kept at once,
                 // so that a game that ends before the result is shown still has the report to
                 // send.
                 underWay->fight.report = getReport(result, type, wasSkipped);
                 underWay->keep();
             },
         .next = [underWay] { return createResult(*underWay); },
         // The server counts it as lost.
         .back =
             [underWay, type] {
                 // Cleared before the next screen is made, so that the abandoned fight isn't
                 // offered there as a kept one.
                 underWay->clear();
                 return MatchKind::of(type).createNext();
             }}));
}
