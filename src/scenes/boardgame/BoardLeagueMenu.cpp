/*
 * Shows the event's leagues in a carousel and leads the player through the choice of one. A tap
 * opens a first question, its yes leads to a second one with warnings, and only then is the choice
 * sent to the server. Which leagues are open, and which one is the player's own, comes from the
 * shared event data, which the server's reply also updates. On success the owner's callback runs;
 * on any other result the player is sent home.
 */
#include "scenes/boardgame/BoardLeagueMenu.h"

#include <algorithm>

#include "data/boardgame/BoardAreas.h"
#include "data/boardgame/MapGameEventDataManager.h"
#include "db/models/Rows.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "framework/json/JsonText.h"
#include "scenes/boardgame/BoardCarousel.h"
#include "sound/SoundManager.h"
#include "text/mapgame_areaselect.h"
#include "ui/layout/mapgame_areaselect.h"
#include "ui/popup/HelpPopups.h"
#include "ui/popup/Popup.h"
#include "ui/scene/AskServer.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/util/UtilityForLayout.h"

using rzresource::StringResource;
namespace place = rzlayout::mapgame_areaselect;
using namespace rzresource::mapgame_areaselect;

namespace {

// Holds references, so the texts must outlive the table, which itself lasts until the program
// ends.
struct LeagueTexts {
    const StringResource& challenge;
    const StringResource& locked;
    const char* help;
};

// Numbers outside 1 to 3 are drawn to the nearest end: the 0 of an unknown league gets the first
// texts, a 4 the third.
const LeagueTexts& textsOf(int leagueNumber) {
    static const LeagueTexts kTexts[] = {
        {CONFIRM_LEAGUE_SELECT_POPUP_TEXT_DAWN_MARCH, LOCKED_LEAGUE_SELECT_POPUP_TEXT_1_DAWN_MARCH,
         "mapgame_help_league_01.png"},
        {CONFIRM_LEAGUE_SELECT_POPUP_TEXT_TIDE_SPINE, LOCKED_LEAGUE_SELECT_POPUP_TEXT_1_TIDE_SPINE,
         "mapgame_help_league_02.png"},
        {CONFIRM_LEAGUE_SELECT_POPUP_TEXT_STORM_REACH,
         LOCKED_LEAGUE_SELECT_POPUP_TEXT_1_STORM_REACH, "mapgame_help_league_03.png"},
    };
    return kTexts[std::clamp(leagueNumber, 1, 3) - 1];
}

// From the league's id to its number within the event, which the texts and comparisons need. An id
// without a row gives 0.
int numberOf(int league) {
    const auto* const row = masterRow<MstMapGameLeagueModel>(league);
    return row ? row->leagueNumber.value() : 0;
}

bool isOpenToPlayer(int league) {
    return std::ranges::count(boardEvent().getSelectableLeagues(), league) > 0;
}

// Collects what applies to this choice, with a blank line between the parts. If the player's own
// number is 3 and he picks 2 out of two open leagues, he gets A, C and D, and B as well if an area
// of that league limits the use of characters. For a number above his own, A is left out.
std::string warningsFor(int league) {
    std::string warnings;
    const auto warn = [&warnings](bool isDue, const StringResource& text) {
        if (isDue) {
            warnings += (warnings.empty() ? "" : "\n\n") + std::string(text.get());
        }
    };
    const int own = boardEvent().getMapGameEventUserLeagueNumber();
    const auto isLimited = [](const BoardArea& area) {
        return area.row.usedCharacterLimit.value();
    };
    warn(numberOf(league) < own, FINAL_CONFIRM_LEAGUE_SELECT_POPUP_TEXT_A);
    warn(std::ranges::any_of(BoardAreas::ofLeague(league), isLimited),
         FINAL_CONFIRM_LEAGUE_SELECT_POPUP_TEXT_B);
    warn(boardEvent().getSelectableLeagues().size() > 1, FINAL_CONFIRM_LEAGUE_SELECT_POPUP_TEXT_C);
    warn(numberOf(league) != own, FINAL_CONFIRM_LEAGUE_SELECT_POPUP_TEXT_D);
    return warnings;
}

}  // namespace

BoardLeagueMenu* BoardLeagueMenu::create(RZNormalScene& screen, int island,
                                         std::function<void()> chosen) {
    return engine::make<BoardLeagueMenu>(screen, island, std::move(chosen));
}

bool BoardLeagueMenu::init(RZNormalScene& screen, int island, std::function<void()> chosen) {
    m_screen = &screen;
    m_chosen = std::move(chosen);
    std::vector<BoardCarousel::Entry> entries;
    size_t first = 0;
    using League = MstMapGameLeagueModel;
    for (const auto& league : findRows<League>(League::MapGameEventId == boardEvent().getEventId())
                                  .orderBy(League::LeagueNumber)
                                  .all()) {
        const int number = league.leagueNumber;
        const bool isLocked = !isOpenToPlayer(league.serverId);
        if (!isLocked) {
            // Overwritten by each open league, so the carousel starts at the open one with the
            // highest number. With leagues 1 and 2 open and 3 locked it starts at index 1; with
            // none open it stays 0.
            first = entries.size();
        }
        // Filled in step with the entries, because the carousel reports only an index and the tap
        // looks up the id under it.
        m_leagues.push_back(league.serverId);
        entries.push_back({.island = island,
                           .isLocked = isLocked,
                           .emblem = formatText(place::LEAGUE_EMBLEM.getFilename(), number),
                           .name = formatText(place::LEAGUE_NAME.getFilename(), number)});
    }
    engine::Sprite* const background =
        UtilityForLayout::safeCreateForCCSprite(place::LEAGUE_SELECT_INFO_BG.getFilename());
    background->setPosition(place::LEAGUE_SELECT_INFO_BG.getPoint());
    addChild(background);
    const auto tapped = [this](size_t index) {
        SoundManager::playTapSE();
        choose(m_leagues.at(index));
    };
    addChild(BoardCarousel::create(entries, first, {.turned = [](size_t) {}, .tapped = tapped}), 1);
    return true;
}

// Also serves as the way back from the second question. A locked league can be tapped too, but its
// popup only explains and offers no way on to confirm.
void BoardLeagueMenu::choose(int league) {
    const LeagueTexts& texts = textsOf(numberOf(league));
    const auto addHelp = [help = texts.help](RZPopupWindow& popup) {
        constexpr int kHeight = 230;
        UtilityForPopup::addHelpPictures(
            &popup, {"mapgame_help_02.png", help, "mapgame_help_08.png"}, kHeight);
    };
    Popup popup{.rows = {addHelp}};
    if (isOpenToPlayer(league)) {
        popup.add({texts.challenge});
        popup.buttons = {Popup::yes([this, league] { askAgain(league); }), Popup::no()};
    } else {
        popup.add({texts.locked.get() + std::string("\n\n<col=1>") +
                   LOCKED_LEAGUE_SELECT_POPUP_TEXT_2.get()});
        popup.buttons = {Popup::ok()};
    }
    m_screen->popups().show(popup);
}

// The choice is final, so the player is first told what he may not expect.
void BoardLeagueMenu::askAgain(int league) {
    const std::string warnings = warningsFor(league);
    // Nothing to warn of: the league is the player's own, no other is open and none of its areas
    // limits characters. The second question is then skipped.
    if (warnings.empty()) {
        confirm(league);
        return;
    }
    m_screen->popups().show(
        {.rows = {FINAL_CONFIRM_LEAGUE_SELECT_POPUP_TITLE.get() + ("\n\n<col=1>" + warnings)},
         .buttons = {Popup::yes([this, league] { confirm(league); }),
                     Popup::no([this, league] { choose(league); })}});
}

// Sends the chosen league's id, not its number. The reply is parsed into the event data, which the
// rest of the game reads.
void BoardLeagueMenu::confirm(int league) {
    const std::string path =
        "/map_game_events/" + std::to_string(boardEvent().getEventId()) + "/confirm_league";
    const auto request = [path, league](RZHttpAgent& agent, AsyncCallback done) {
        callServer(
            agent,
            {.path = path, .body = rizud::alt_json::jsonObject({{"map_game_league_id", league}})},
            [](const JsonTree& reply) { boardEvent().parseEventUserData(reply); }, std::move(done));
    };
    askServer(this, request, [this](ASYNC_RESULT result) {
        // Only a confirmed choice calls m_chosen. After a failure the menu isn't used again; the
        // screen goes home.
        if (result == ASYNC_RESULT_SUCCESS) {
            m_chosen();
        } else {
            m_screen->goHome();
        }
    });
}
