/*
 * Runs the boxes' screen from entry to exit. The way in goes from begin through findGacha, ask and
 * takeState to opened, which builds the board; a later ask goes the same way from there on. A draw
 * covers the screen, updates m_state by itself, plays the show, introduces new characters and ends
 * in showClosed, which may offer the next box. The board is built from m_state, so changes to it
 * need a build, and the paths that cover the screen have to come back to rest.
 */
#include "scenes/raid/BoxGachaScene.h"

#include <algorithm>

#include "data/shop/ExchangeStore.h"
#include "data/user/UserDataManager.h"
#include "db/models/user/ShownFlags.h"
#include "framework/core/Clock.h"
#include "scenes/raid/BoxBoard.h"
#include "scenes/raid/BoxPopups.h"
#include "scenes/raid/BoxShow.h"
#include "scenes/raid/CallRow.h"
#include "scenes/raid/RaidMemory.h"
#include "scenes/raid/RaidPopups.h"
#include "scenes/raid/RaidRequests.h"
#include "scenes/raid/RaidScene.h"
#include "scenes/shop/ExchangeStoreScene.h"
#include "text/vinclabattle_gasha.h"
#include "text/vinclabattle_rescue_list.h"
#include "ui/character/CharacterVisit.h"
#include "ui/download/ResourceUpdateLayer.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/popup/Popup.h"
#include "ui/raid/RaidItemsPopup.h"
#include "ui/richtext/RZTextArea.h"
#include "ui/scene/AskServer.h"
#include "ui/scene/FullBox.h"
#include "ui/scene/ScreenEntries.h"
#include "ui/social/RowList.h"
#include "ui/widgets/RZPopupWindow.h"

using Gacha = MstVinclaGashaModel;
namespace text = rzresource::vinclabattle_gasha;

namespace {

UserDataObject user() {
    return UserDataManager::getInstance().createUserData();
}

}  // namespace

// ---- before there is something to see -----------------------------------------------------------

// The player's things for raids come first; he gets in without them, too.
void BoxGachaScene::begin() {
    askServer(
        this,
        [](RZHttpAgent& agent, AsyncCallback done) {
            ExchangeStore::RAID.fetchBalance(agent, std::move(done));
        },
        [this](ASYNC_RESULT) { findGacha(); }, Waiting::Clear);
}

void BoxGachaScene::findGacha() {
    const int64_t now = Clock::wallSeconds();
    std::vector<Gacha> found = Gacha::getModelFromEventId(m_eventId, now);
    // The gacha visited last wins if it belongs to this event or if the event has none open. Say
    // the last was 60, of event 6: for event 7 with gacha 70 the choice is 70, for event 7 with
    // none it is 60. After that comes whatever is open, and with nothing at all a notice leads to
    // the world map.
    if (const auto last = Gacha::getModelFromGashaId(RaidMemory::getInstance().lastGacha, now);
        last && (found.empty() || last->vinclaBattleEventId == m_eventId)) {
        found = {*last};
    }
    if (found.empty()) {
        found = Gacha::getAvailableModels(now);
    }
    if (found.empty()) {
        popups().show(
            RaidPopups::createNotice(text::NOT_FOUND_GASHA_POPUP, [this] { leaveForWorldMap(); }));
        return;
    }
    m_state.gacha = found.front();
    RaidMemory::getInstance().lastGacha = m_state.gacha.serverId;
    // Room is checked before the server is asked: when the player has to make room he leaves, and
    // no request is started.
    if (!needsRoom(BoxRules::raidBox)) {
        ask();
    }
}

void BoxGachaScene::ask() {
    askServer(
        this,
        [gacha = m_state.gacha](RZHttpAgent& agent, BoxRequests::StateCallback done) {
            BoxRequests::fetch(gacha, agent, std::move(done));
        },
        [this](ASYNC_RESULT result, const BoxState& state) {
            result == ASYNC_RESULT_SUCCESS ? takeState(state) : leaveForWorldMap();
        },
        Waiting::Clear);
}

void BoxGachaScene::takeState(const BoxState& state) {
    m_state = state;
    std::vector<int64_t> characters{state.gacha.featuredCharacterId};
    for (const BoxState::Content& content : state.contents) {
        if (content.featured && content.getContentType() == REWARD_CONTENT_CHARACTER) {
            characters.push_back(content.contentId);
        }
    }
    loadResources(this, m_pictures, RESOURCE_CHARACTERS, characters,
                  {this, &BoxGachaScene::opened});
}

void BoxGachaScene::opened() {
    // Has to be read before build, which sets m_board. opened runs again after a failed draw or a
    // reset, and then the screen goes straight to rest.
    const bool isFirst = !m_board;
    build();
    const auto ready = [this] {
        rest();
        if (!ShownFlags::isShowedVinclaGashaHelpFlag()) {
            showHelp();
        }
    };
    isFirst ? uncover(ready) : ready();
}

bool BoxGachaScene::isRaidHeld() const {
    const auto event =
        MstVinclaBattleEventModel::FindById(static_cast<int>(m_state.gacha.vinclaBattleEventId));
    return event && isOpen(Clock::wallSeconds(), *event);
}

void BoxGachaScene::build() {
    if (m_board) {
        m_board->removeFromParent();
    }
    const auto eventId = static_cast<int>(m_state.gacha.vinclaBattleEventId);
    const std::vector<Gacha> open = Gacha::getAvailableModels(Clock::wallSeconds());
    const auto own = std::ranges::find_if(
        open, [this](const Gacha& one) { return one.serverId == m_state.gacha.serverId; });
    // Goes to the next open gacha and round to the first: of 11, 12 and 13, 12 leads to 13 and 13
    // to 11. 0 means no button, when this gacha is alone or no longer open.
    const int64_t other = own == open.end() || open.size() < 2 ? 0
                          : own + 1 == open.end()              ? open.front().serverId.value()
                                                               : (own + 1)->serverId.value();
    BoxBoardTaps taps{
        .draw =
            [this](int count) {
                // The screen no longer rests once the draw has begun.
                const bool wasResting = isResting();
                // A tap while the screen is busy changes nothing here, so the answer is false and
                // the button isn't shown as pressed.
                press([this, count] { drawPieces(count); })();
                return wasResting && !isResting();
            },
        .reset = press([this] { askForReset(judgeRest(m_state) == BoxRest::Featured); }),
        .list = press([this] { BoxPopups::showList(*this, m_state, {}); }),
        .character = press([this] {
            CharacterVisit visit = CharacterVisit::highest();
            visit.header = HEADER_VINCLA;
            visit.ofKind(m_state.gacha.featuredCharacterId).open(*this);
        }),
        .store = press([this] { openStore(); }),
        .help = press([this] { showHelp(); }),
        .otherGacha = other,
        .hasNewGoods = ExchangeStore::RAID.hasNews()};
    if (isRaidHeld()) {
        taps.event = press(
            [this, eventId] { leave([eventId] { return new RaidScene({.eventId = eventId}); }); });
    } else {
        taps.bonds = press([this] { askForBonds(); });
    }
    if (other != 0) {
        taps.other = press([this, other] {
            // The new scene is given no event; it finds its gacha through lastGacha, which is
            // therefore set before it is made.
            leave([other] {
                RaidMemory::getInstance().lastGacha = other;
                return new BoxGachaScene;
            });
        });
    }
    m_board = createBoxBoard(m_state, taps);
    getBaseLayer()->addChild(m_board, 1);
    setInformationBarText(text::FOOTER_GUIDE_TEXT);
}

// ---- the ways out -------------------------------------------------------------------------------

void BoxGachaScene::leaveForWorldMap() {
    topScene(ScreenEntries::worldMap.create());
}

bool BoxGachaScene::needsRoom(const BoxRule& rule) {
    // The scene to come back to is made later, when this one may be gone, so the event's id is
    // copied. True means that he leaves, and callers stop there.
    return leaveForRoom(*this,
                        {rule, [eventId = m_eventId] { return new BoxGachaScene(eventId); }});
}

// Here nothing takes the raid's stamina.
bool BoxGachaScene::beforeRecoveryCallback() {
    press([this] { popups().show(createRaidItemsPopup()); })();
    return isResting();
}

void BoxGachaScene::openStore() {
    // On the way back the board is rebuilt, which asks anew whether the store has new goods.
    m_afterPop = [this] { build(); };
    pushScene(new ExchangeStoreScene(StoreLook::RAID));
}

void BoxGachaScene::callbackFromPopScene() {
    // Emptied before it is called, because the step may set m_afterPop again, as presentNew does;
    // clearing it afterwards would lose that.
    if (const auto then = std::exchange(m_afterPop, {})) {
        then();
    }
}

// ---- popups -------------------------------------------------------------------------------------

void BoxGachaScene::showHelp() {
    // Read before the flag is updated, or the first time would never be noticed.
    const bool isFirst = !ShownFlags::isShowedVinclaGashaHelpFlag();
    ShownFlags::updateShowedVinclaGashaHelpFlag();
    popups().showHelp(
        {"vinclagasha_help_01.png", "vinclagasha_help_02.png", "vinclagasha_help_03.png"}, isFirst);
}

void BoxGachaScene::askForBonds() {
    if (!RaidMemory::getInstance().needsBonds()) {
        showBonds();
        return;
    }
    askServer(this, RaidRequests::fetchBonds, [this](ASYNC_RESULT result) {
        if (result == ASYNC_RESULT_SUCCESS) {
            showBonds();
        } else if (result == ASYNC_RESULT_IMPORTANT_NEWS) {
            readNews();
        } else {
            cover();
            ask();
        }
    });
}

void BoxGachaScene::showBonds() {
    const engine::Rect kList{8, 60, 290, 270};
    constexpr int kHeight = 345;
    const std::vector<RaidBond>& bonds = RaidMemory::getInstance().getBonds();
    const auto close = popups().closing();
    RZPopupWindow* popup =
        RZPopupWindow::createMessagePopup(ScreenPopups::BUTTON_PRIORITY, {310, 0});
    popup->addYesButton(close);
    popup->addHeight(kHeight - popup->getHeight());
    popup->addTextArea(rzresource::vinclabattle_rescue_list::RANK_LIST_HELP_TEXT);
    popup->addTitle(text::VINCLA_RANK_POPUP_TITLE);
    popup->resizeHeight();
    RowList* list = createBondList(bonds, kList, [this](const RaidBond& bond) {
        popups().show(RaidPopups::createBondEffects(bond));
    });
    popup->addChild(list, 3);
    list->show(bonds.size(), false);
    if (bonds.empty()) {
        RZTextArea* words = RZTextArea::createTextAreaAutoResizeHeight(
            rzresource::vinclabattle_rescue_list::RANK_LIST_EMPTY_TEXT, kList.width,
            {.pattern = FontCodes::FONT_PATTERN_12, .alignment = FontCodes::FONT_ALIGNMENT_CENTER});
        words->setPosition(kList.center());
        popup->addChild(words, 3);
    }
    popups().show(popup, close);
}

// ---- a draw -------------------------------------------------------------------------------------

void BoxGachaScene::drawPieces(int count) {
    cover();
    // The request works on a copy of the state. When it fails nothing is counted here; ask fetches
    // the numbers from the server instead.
    askServer(
        this,
        [state = m_state, count](RZHttpAgent& agent, BoxRequests::DrawCallback done) {
            BoxRequests::draw(state, count, agent, std::move(done));
        },
        [this](ASYNC_RESULT result, const BoxRequests::Draw& draw) {
            if (result == ASYNC_RESULT_IMPORTANT_NEWS) {
                readNews();
            } else if (result != ASYNC_RESULT_SUCCESS) {
                ask();
            } else {
                take(draw);
            }
        });
}

void BoxGachaScene::take(const BoxRequests::Draw& draw) {
    m_draw = draw;
    // The server isn't asked again after a successful draw, so the counts are carried on here: 10
    // pieces at 5 tickets take 50. A piece drawn twice is counted twice.
    m_state.tickets -= static_cast<int64_t>(draw.ids.size()) * m_state.gacha.requiredTicketCount;
    for (const int64_t id : draw.ids) {
        ++m_state.drawn[id];
    }
    // With no prizes there is nothing to show, and showClosed copes with a missing show.
    if (draw.prizes.empty()) {
        showClosed();
        return;
    }
    // Held until presentNew reaches its end, so the gains are let go only after the show and the
    // new characters.
    m_unseen.hold(draw.gains);
    m_show = BoxShow::create(draw, [this] { presentNew(); });
    popups().add(m_show);
}

// Whoever is new and worth it is introduced, one after the other.
void BoxGachaScene::presentNew() {
    // Each call introduces one character and takes it off the list first, so with two of them it
    // runs three times, the last to finish. The end lets go of the gains and either closes the
    // show at once, if nextOfRaidBox doesn't allow going on, or hands the show its closing step.
    if (m_draw.newCharacters.empty()) {
        m_unseen.letGo();
        if (m_draw.gains.jewels > 0) {
            getCommonMenu()->getHeader().playMagicStoneAnimation();
        }
        if (!BoxRules::nextOfRaidBox.allows(user())) {
            showClosed();
            return;
        }
        build();
        m_show->letClose([this] { showClosed(); });
        return;
    }
    const uint64_t next = m_draw.newCharacters.front();
    m_draw.newCharacters.erase(m_draw.newCharacters.begin());
    CharacterVisit visit = CharacterVisit::justGot();
    visit.header = HEADER_VINCLA;
    m_afterPop = [this] { presentNew(); };
    if (!visit.of(next).open(*this)) {
        // If the visit can't be opened there will be no return from it, so the step is cleared and
        // the next one follows directly.
        m_afterPop = {};
        presentNew();
    }
}

void BoxGachaScene::showClosed() {
    if (m_show) {
        m_show->removeFromParent();
        m_show = nullptr;
    }
    build();
    rest();
    // Comes before any offer: where room is lacking he leaves and isn't asked about the box.
    if (needsRoom(BoxRules::nextOfRaidBox)) {
        return;
    }
    const BoxRest left = judgeRest(m_state);
    // An empty box is offered for reset each time. With just the featured pieces gone the offer
    // comes once per box: exchange sets the flag here, and reset clears it. The flag stays
    // untouched while the box is empty, since the second half isn't reached.
    if (left == BoxRest::Nothing ||
        (left == BoxRest::WithoutFeatured && !std::exchange(m_hasOfferedReset, true))) {
        askForReset(left == BoxRest::WithoutFeatured);
    }
}

void BoxGachaScene::readNews() {
    // If the news can't be opened, nothing calls back, so newsRead is run here; otherwise the
    // screen wouldn't rest again.
    if (!pushScene(ScreenEntries::importantNews.create({this, &BoxGachaScene::newsRead}))) {
        newsRead();
    }
}

// The draw button still looks pressed, so the board is built anew.
void BoxGachaScene::newsRead() {
    build();
    rest();
}

// ---- the next box -------------------------------------------------------------------------------

void BoxGachaScene::askForReset(bool isLate) {
    const auto list = [this] {
        // Back from the list he only waits again if a featured piece is left.
        BoxPopups::showList(*this, m_state,
                            [this] { askForReset(judgeRest(m_state) == BoxRest::Featured); });
    };
    popups().show(BoxPopups::createReset(m_state, isLate,
                                         {.yes = [this] { reset(); },
                                          .no = [this] { needsRoom(BoxRules::nextOfRaidBox); },
                                          .list = popups().closing(list)}));
}

void BoxGachaScene::reset() {
    cover();
    askServer(
        this,
        [state = m_state](RZHttpAgent& agent, AsyncCallback done) {
            BoxRequests::reset(state, agent, std::move(done));
        },
        [this](ASYNC_RESULT result) {
            if (result == ASYNC_RESULT_IMPORTANT_NEWS) {
                readNews();
            } else {
                // Cleared on failure, too; ask then brings whichever box the server holds now.
                m_hasOfferedReset = false;
                ask();
            }
        });
}
