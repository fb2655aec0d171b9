/*
 * Runs the raid's main screen from arrival to departure. It settles which event is meant, asks the
 * server or takes what RaidMemory holds, loads the bosses' pictures, then builds flag, strip and
 * board. The opening and the news follow, and touches get through once newsTold() calls rest().
 * m_state is a copy of what RaidMemory holds and m_entries is drawn from it; strip and plates
 * refer to m_entries by index, so its order must hold while a strip stands. After that, update()
 * watches for the raid's end and for expired calls.
 */
#include "scenes/raid/RaidScene.h"

#include <algorithm>

#include "data/raid/RaidTimes.h"
#include "data/raid/VinclaBattleEventDataManager.h"
#include "data/user/HeldTickets.h"
#include "db/models/user/ShownFlags.h"
#include "engine/Sprite.h"
#include "framework/core/Clock.h"
#include "scenes/map/QuestInformationLayer.h"
#include "scenes/map/SelectionStrip.h"
#include "scenes/raid/BossFlag.h"
#include "scenes/raid/BoxGachaScene.h"
#include "scenes/raid/CallsPopup.h"
#include "scenes/raid/KeptRaidLoss.h"
#include "scenes/raid/RaidBoard.h"
#include "scenes/raid/RaidCrews.h"
#include "scenes/raid/RaidMemory.h"
#include "scenes/raid/RaidMissions.h"
#include "scenes/raid/RaidOpening.h"
#include "scenes/raid/RaidPlate.h"
#include "scenes/raid/RaidPopups.h"
#include "scenes/raid/RaidRequests.h"
#include "scenes/raid/RaidRules.h"
#include "scenes/ranking/Rankings.h"
#include "sound/SoundManager.h"
#include "text/vinclabattle_areaselect.h"
#include "ui/download/ResourceUpdateLayer.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/layout/vinclabattle_areaselect.h"
#include "ui/popup/HelpTextPopups.h"
#include "ui/scene/AskServer.h"
#include "ui/scene/LastPlace.h"
#include "ui/scene/ScreenEntries.h"
#include "ui/util/TouchPriority.h"

using namespace rzlayout::vinclabattle_areaselect;
namespace text = rzresource::vinclabattle_areaselect;
using From = RaidVisit::From;

namespace {

// All of these lie below the cover, which RaidScreen::cover() adds at depth 10. A boss's return
// plays above the strip but below the board.
enum Depth { DEPTH_FLAG = 2, DEPTH_STRIP = 4, DEPTH_RISE = 5, DEPTH_BOARD = 6 };

VinclaBattleEventDataManager& events() {
    return VinclaBattleEventDataManager::getInstance();
}

}  // namespace

// ---- before there is something to see -----------------------------------------------------------

void RaidScene::begin() {
    // A kept loss replaces the whole visit, so whatever the caller passed in is dropped in favour
    // of the lost quest.
    if (const auto lost = takeRaidLoss()) {
        m_visit = {.from = From::Lost, .quest = *lost};
    }
    if (!m_visit.cameTooLate) {
        findEvent();
        return;
    }
    popups().show(
        RaidPopups::createNotice(text::GOTO_RESCUE_RESULT_NOTICE, [this] { findEvent(); }));
}

// The event comes from the first source that has one: the visit's raid quest, the id given with
// the visit, then the event on display now. An id of -1 means none was given, and if it is still
// -1 after that, the player goes home.
void RaidScene::findEvent() {
    if (m_visit.quest.isVinclaBattle) {
        m_visit.eventId = m_visit.quest.eventId;
    } else if (m_visit.eventId == -1) {
        const auto current = events().displayableEvents.current();
        m_visit.eventId = current ? static_cast<int>(current->serverId) : -1;
    }
    const int eventId = m_visit.eventId;
    if (eventId == -1) {
        goHome();
        return;
    }
    // Only the id is kept for a later return, so that return starts as a plain visit without this
    // one's quest or origin.
    LastPlace::set([eventId] { return new RaidScene({.eventId = eventId}); });
    const bool isBack = m_visit.from == From::Crews || m_visit.from == From::Calls;
    // Coming back from the crews or the calls needs no new request while RaidMemory still has the
    // raid; every other arrival asks the server.
    if (isBack && RaidMemory::getInstance().find(eventId)) {
        loadPictures();
    } else {
        ask();
    }
}

// Important news interrupts the request: it is shown first, and the same request is made again
// once it has been read. Any other failure leads home, as there is nothing to build from.
void RaidScene::ask() {
    askServer(
        this,
        [eventId = m_visit.eventId](RZHttpAgent& agent, AsyncCallback done) {
            RaidRequests::fetch(eventId, agent, std::move(done));
        },
        [this](ASYNC_RESULT result) {
            if (result == ASYNC_RESULT_SUCCESS) {
                loadPictures();
            } else if (result == ASYNC_RESULT_IMPORTANT_NEWS) {
                readNews([this] { ask(); });
            } else {
                goHome();
            }
        },
        Waiting::Clear);
}

// Keeps the event id and drops the rest of the visit, so the old quest and origin don't act a
// second time. The old strip and board stay in place under the cover until build() runs again.
void RaidScene::askAnew() {
    m_visit = {.eventId = m_visit.eventId};
    cover();
    ask();
}

// Needs the raid in RaidMemory, since the result of find() is used unchecked. findEvent() looks
// for it beforehand, and ask() comes here only after success. Entries whose boss character is -1
// ask for no picture.
void RaidScene::loadPictures() {
    std::vector<int64_t> bosses;
    for (const RaidEntry& entry : listEntries(*RaidMemory::getInstance().find(m_visit.eventId))) {
        if (entry.quest.bossCharacterId != -1) {
            bosses.push_back(entry.quest.bossCharacterId);
        }
    }
    loadResources(this, m_pictures, RESOURCE_CHARACTERS, bosses, {this, &RaidScene::build});
}

// Runs once per answer from the server, not once per scene. The board is missing only the first
// time, which is how a first build is told from a renewal: the first goes on to open(), later ones
// straight to the news.
void RaidScene::build() {
    const bool isFirst = !m_board;
    // Taken over only now: until here the old strip was seen.
    m_state = *RaidMemory::getInstance().find(m_visit.eventId);
    m_standing = RaidMemory::getInstance().getStanding();
    m_entries = listEntries(m_state);
    // Called without the loading sign, this takes the sign away but goes on blocking touches until
    // rest().
    cover();
    // The flag must exist before addStrip(), which calls look() and so uses it at once. It is kept
    // across rebuilds.
    if (!m_flag) {
        m_flag = BossFlag::create();
        getBaseLayer()->addChild(m_flag, DEPTH_FLAG);
    }
    addStrip();
    addBoard();
    scheduleUpdate();
    isFirst ? open() : tellNews();
}

// A new raid presents its bosses.
void RaidScene::open() {
    const int64_t eventId = m_state.getEventId();
    const int64_t startAt = m_state.event.startAt->timeStamp();
    // The stored value is the start time and not a mere mark, so an event that returns under the
    // same id with a new start is presented again: with 1000 stored and a start at 2000, the
    // opening plays. A raid that isn't running skips it.
    if (!m_state.isRunning() || RaidTimes::seenOpenings.get(eventId) == startAt) {
        uncover([this] { tellNews(); });
        return;
    }
    RaidTimes::seenOpenings.set(eventId, startAt);
    RaidTimes::seenOpenings.keepOnly(events().displayableEvents.getIds());
    RaidTimes::earliestCalls.keepOnly(events().displayableEvents.getIds());
    RaidOpening::Bosses bosses{.eventId = eventId};
    // There is one place for a super boss and one for an ordinary boss; where several entries are
    // of one kind, the last in the strip is presented.
    for (const RaidEntry& entry : m_entries) {
        if (entry.boss) {
            (entry.isSuperBoss() ? bosses.superCharacter : bosses.character) =
                entry.quest.bossCharacterId;
        }
    }
    // The opening plays without music.
    SoundManager::stopBGM();
    // The callback must remove a node that create() has yet to return, so both share this slot,
    // which is filled in afterwards. The callback's copy keeps the slot alive after open() has
    // returned.
    const auto opening = std::make_shared<engine::Node*>(nullptr);
    *opening = RaidOpening::create(bosses, [this, opening] {
        (*opening)->removeFromParent();
        playMusic();
        tellNews();
    });
    addLayerAboveAllFront(static_cast<engine::Layer*>(*opening));
}

void RaidScene::tellNews() {
    m_news.begin(m_visit, [this](bool hadNews) { newsTold(hadNews); });
}

// Help opens by itself only if the player didn't come for the calls, there was no news and he
// hasn't seen it yet. If it is passed over here, the flag stays unset and a later visit can still
// show it.
void RaidScene::newsTold(bool hadNews) {
    const bool isForCalls = m_visit.from == From::Calls;
    if (!events().hasSentRequestAttentionAllEvent()) {
        getCommonMenu()->getFooter().getMarks().setVinclaAttentionMarkVisible(false);
    }
    rest();
    if (isForCalls) {
        showCalls();
    } else if (!hadNews && !ShownFlags::isShowedVinclaBattleHelpFlag()) {
        showHelp();
    }
}

// ---- what is seen -------------------------------------------------------------------------------

void RaidScene::addStrip() {
    // The old strip's callbacks hold indices into the former m_entries, so it goes before a new
    // one is made. With no entries m_strip stays null, which refresh() allows for.
    if (m_strip) {
        m_strip->removeFromParent();
        m_strip = nullptr;
    }
    if (m_entries.empty()) {
        return;
    }
    std::vector<SelectionStrip::Entry> entries;
    for (size_t i = 0; i < m_entries.size(); ++i) {
        // The callbacks take the index and not a copy of the entry, so icons and plates made after
        // refresh() show the new boss data.
        entries.push_back({.createIcon = [this, i] { return createRaidIcon(m_entries[i]); },
                           .createPlate = [this, i] { return createPlate(i); }});
    }
    const size_t start =
        findStart(m_entries, m_visit, RaidMemory::getInstance().listNotices(m_visit.eventId));
    m_strip =
        SelectionStrip::create(std::move(entries), start,
                               {.moved = [this](size_t index) { look(index); },
                                .chosen =
                                    [this](size_t index) {
                                        // The same test as in press(), made here because the strip
                                        // calls this directly; a choice while the screen is
                                        // covered or busy is ignored.
                                        if (isResting() && !isBusy()) {
                                            m_departure.choose(m_entries[index]);
                                        }
                                    }},
                               {.picture = SELECT_BG, .lower = RAID_STRIP_LOWER, .isWhole = true});
    getBaseLayer()->addChild(m_strip, DEPTH_STRIP);
    // Sets flag and background for the starting place, without waiting for the player to move the
    // strip.
    look(start);
}

// The last boss stands before a darker sea.
void RaidScene::look(size_t index) {
    constexpr uint8_t kDim = 128;
    constexpr uint8_t kWhole = 255;
    m_flag->show(m_entries[index]);
    // With five entries, index 4 is dimmed to about half; with a single entry, index 0 is also the
    // last and is dimmed.
    getBackground().setOpacity(index + 1 == m_entries.size() ? kDim : kWhole);
}

engine::Node* RaidScene::createPlate(size_t index) {
    const RaidPlateTaps taps{
        .showInformation =
            [this](const RaidEntry& entry) {
                // press() only wraps the action, so the second pair of brackets runs it at once.
                // Taps on a plate thus pass the same test and make the same sound as the board's
                // buttons.
                press([this, quest = entry.quest] {
                    popups().add(
                        QuestInformationLayer::create(*this, quest, {}, TouchPriority::POPUP));
                })();
            },
        .pressTurbo =
            [this](const RaidEntry& entry) { press([this, entry] { pressTurbo(entry); })(); }};
    return createRaidPlate(m_entries[index], m_state, &taps);
}

// The board is built anew from m_state and m_standing each time instead of being changed in place.
void RaidScene::addBoard() {
    if (m_board) {
        m_board->removeFromParent();
    }
    const int eventId = m_state.getEventId();
    // Captures the id alone and not this scene, which has been replaced by the time the way back
    // is taken.
    const auto back = [eventId]() -> RZSceneBase* { return new RaidScene({.eventId = eventId}); };
    const auto lead = [this](std::function<RZSceneBase*()> create) {
        return press([this, create = std::move(create)] { leave(create); });
    };
    m_board = createRaidBoard(
        m_state, m_standing,
        {.help = press([this] { showHelp(); }),
         .boosts = press([this] { popups().show(RaidPopups::createBoosts()); }),
         .calls = press([this] { showCalls(); }),
         .boxes = lead([eventId] { return new BoxGachaScene(eventId); }),
         .ranking = press([this, eventId] {
             Rankings::openEvent(*this, AllianceRank::Event::Raid, eventId,
                                 [this](const std::function<void()>& then) { hide(then); });
         }),
         .otherEvent = lead([eventId] {
             return new RaidScene({.eventId = static_cast<int>(events().getNextEventId(eventId))});
         }),
         .missions = press([this] { openRaidMissions(*this); }),
         .alliances = press([this] {
             // The alliance list is pushed on top instead of taking this scene's place, so the
             // callback may use this scene, which then asks for everything again.
             hide([this] { pushScene(ScreenEntries::allianceList.create([this] { askAnew(); })); });
         }),
         .members = lead([back] { return ScreenEntries::raidMembers.create(back); }),
         .crews = lead([eventId] { return RaidCrews::create(eventId); })});
    getBaseLayer()->addChild(m_board, DEPTH_BOARD);
}

// The pointer leads into m_entries and is valid only until the next build() replaces them.
const RaidEntry* RaidScene::findEntry(int eventQuestId) const {
    return ::findEntry(m_entries, eventQuestId);
}

void RaidScene::moveTo(int eventQuestId) {
    if (const RaidEntry* const entry = findEntry(eventQuestId)) {
        // The distance from the first entry is the index: the third entry gives 2.
        m_strip->moveTo(static_cast<size_t>(entry - m_entries.data()));
    }
}

// Updates entries in place and neither adds nor removes any, so the strip's indices stay right. A
// boss missing from the new state keeps his old data, and an entry without a boss doesn't gain
// one; both wait for the next build(). Does nothing if RaidMemory lacks the raid.
void RaidScene::refresh() {
    if (const RaidState* const state = RaidMemory::getInstance().find(m_visit.eventId)) {
        m_state = *state;
        // Only what is told of the bosses has changed.
        for (RaidEntry& entry : m_entries) {
            const auto boss = std::ranges::find(m_state.bosses, entry.getEventQuestId(),
                                                &Quest::RaidBoss::eventQuestId);
            if (entry.boss && boss != m_state.bosses.end()) {
                entry.boss = *boss;
            }
        }
        if (m_strip) {
            m_strip->renew();
        }
        addBoard();
    }
}

void RaidScene::showRise(engine::Node* stage) {
    if (m_rise) {
        m_rise->removeFromParent();
    }
    m_rise = stage;
    m_strip->setPlatesVisible(!stage);
    if (stage) {
        getBaseLayer()->addChild(stage, DEPTH_RISE);
    }
}

// ---- the ways out -------------------------------------------------------------------------------

void RaidScene::readNews(const std::function<void()>& then) {
    m_afterNews = then;
    if (!pushScene(ScreenEntries::importantNews.create({this, &RaidScene::newsRead}))) {
        goHome();
    }
}

void RaidScene::newsRead() {
    // Emptied before the call, because the continuation may be ask(), which can meet news again
    // and store a new one; clearing afterwards would lose that.
    if (const auto then = std::exchange(m_afterNews, {})) {
        then();
    }
}

// ---- what the player taps -----------------------------------------------------------------------

bool RaidScene::beforeRecoveryCallback() {
    press([this] { m_departure.offerPotion(false); })();
    return isResting();
}

void RaidScene::showHelp() {
    // Read before the flag is set in the next line, or the first showing could not be told from
    // later ones.
    const bool isFirst = !ShownFlags::isShowedVinclaBattleHelpFlag();
    ShownFlags::updateShowedVinclaBattleHelpFlag();
    std::vector<std::string> pages;
    // The order is that of reading, not of the numbers: page 12 follows 02, and 13 comes last.
    for (const char* page : {"01", "02", "12", "03", "04", "05", "06", "07", "08", "13"}) {
        pages.push_back(std::string("vinclabattle_help_") + page + ".png");
    }
    popups().showHelp(std::move(pages), isFirst);
}

// Fetches the calls first if RaidMemory needs them. If that fails, no popup opens and the screen
// stays as it was.
void RaidScene::showCalls() {
    const auto open = [this] { CallsPopup::show(*this, m_visit.quest.rescueRequest.requestId); };
    if (!RaidMemory::getInstance().needsCalls()) {
        open();
        return;
    }
    askServer(
        this,
        [eventId = m_visit.eventId](RZHttpAgent& agent, AsyncCallback done) {
            RaidRequests::fetchCalls(eventId, agent, std::move(done));
        },
        [open](ASYNC_RESULT result) {
            if (result == ASYNC_RESULT_SUCCESS) {
                open();
            }
        });
}

// Any state of the button but On leads to the explanation. askForTurbo() uses the entry's boss
// unchecked, so On must imply that there is one.
void RaidScene::pressTurbo(const RaidEntry& entry) {
    judgeTurbo(entry, m_state, HeldTickets::raidLevelUps().count()) == TurboButton::On
        ? askForTurbo(entry)
        : explainTurbo({});
}

// Where the popup can't be made, the continuation runs at once, so a player who came from the
// question still gets back to it.
void RaidScene::explainTurbo(const std::function<void()>& then) {
    constexpr int kTurbos = 10;
    if (auto* const help = UtilityForHelp::HelpPopupLayer::create(
            kTurbos, TouchPriority::POPUP, then,
            {.size = {310, 450}, .hasTitle = false, .isDecorated = true})) {
        popups().add(help);
    } else if (then) {
        then();
    }
}

void RaidScene::askForTurbo(const RaidEntry& entry) {
    const auto answered = [this](const std::function<void()>& then) {
        // Each answer clears the flag before it acts, help included; askForTurbo() sets it again
        // when the explanation leads back to the question. The entry is captured by value, as it
        // must outlast this call.
        return [this, then] {
            m_isAskingForTurbo = false;
            then();
        };
    };
    m_isAskingForTurbo = true;
    popups().show(RaidPopups::createTurbo(*entry.boss, m_state.event.additionalBossLevelWithDefault,
                                          {.yes = answered([this, entry] { raise(entry); }),
                                           .no = answered([] {}),
                                           .help = popups().closing(answered([this, entry] {
                                               explainTurbo([this, entry] { askForTurbo(entry); });
                                           }))}));
}

// Whatever the answer is, only the raid itself tells whether it counted.
void RaidScene::raise(const RaidEntry& entry) {
    cover();
    askServer(
        this,
        [bossId = entry.boss->bossId](RZHttpAgent& agent, AsyncCallback done) {
            RaidRequests::raiseBoss(bossId, agent, std::move(done));
        },
        [this, entry](ASYNC_RESULT) {
            leave([visit = RaidVisit{
                       .from = From::Turbo, .eventId = m_visit.eventId, .quest = choose(entry)}] {
                return new RaidScene(visit);
            });
        });
}

// ---- time ---------------------------------------------------------------------------------------

void RaidScene::update(float) {
    const bool isFree = isResting() && !isBusy();
    // An open popup normally keeps the watch from running, but the turbo question is let through,
    // so the raid's end can close it.
    if (m_hasEnded || !(isFree || m_isAskingForTurbo)) {
        return;
    }
    if (!m_state.isRunning()) {
        // A question that is just closing goes its own way first.
        m_isAskingForTurbo ? popups().close([this] { endEvent(); }) : endEvent();
    } else if (isFree && !m_knowsOfCall && hasExpiredCall()) {
        m_knowsOfCall = true;
        popups().show(RaidPopups::createNews(text::RESCUE_REQUEST_EXPIRE, [this] { askAnew(); }));
    }
}

// A time of 0 means no open call. The last second counts as expired: a call that ends at 1000 is
// over when the clock shows 1000.
bool RaidScene::hasExpiredCall() const {
    const int64_t earliest = m_state.getEarliestCall();
    return earliest > 0 && earliest <= Clock::wallSeconds();
}

void RaidScene::endEvent() {
    // Set before the popup, so that update() doesn't announce the end again on a later frame.
    m_hasEnded = true;
    popups().show(RaidPopups::createNews(
        text::EVENT_ENDED, [this] { leave([] { return ScreenEntries::worldMap.create(); }); }));
}
