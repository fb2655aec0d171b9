/*
 * Turns a tap on a notice, or on a piece of its text, into a change of screen or an opened
 * address. A notice carries a destination number: hasDetails() and isLink() sort these numbers for
 * whoever shows the notice, and the first follow() acts on those that lead to a screen or a page.
 * The second follow() goes by the kind of the piece, and hands jumps within the game to jump(),
 * which reads the way from the beginning of the target.
 */
#include "ui/news/NoticeLinks.h"

#include <algorithm>

#include "data/gacha/OfferedGasha.h"
#include "db/models/user/AppInformationModel.h"
#include "framework/core/KorvelCommon.h"
#include "framework/platform/AppBridge.h"
#include "ui/character/CharacterVisit.h"
#include "ui/richtext/TextAreaImageObject.h"
#include "ui/scene/WaysOut.h"

namespace {

enum Destination {
    DETAILS = 0,
    IMPORTANT_NEWS = 1,
    CAMPAIGNS = 2,
    OLD_EVENTS = 3,
    PAGE = 4,
    COLOSSEUM = 6,
    SUPER_EVOLUTION = 8,
    BOARD_GAME = 10,
    BOARD_GAME_NEWS = 11,
    ARENA_NEWS = 12,
    // The same for notices of events.
    EVENT_DETAILS = 102,
    BOARD_GAME_EVENT_NEWS = 105,
    ARENA_EVENT_NEWS = 107,
    LAST_EVENT_DETAILS = 110,
};

void leaveFor(RZSceneBase& screen, WayOut way) {
    WaysOut::leave(screen, way);
}

// The player comes back to the notices.
void openPage(RZSceneBase& screen, NoticePage page) {
    screen.pushScene(ScreenEntries::noticePage.create(page, false));
}

MapGoal goalOf(const TextAreaImageObject& link) {
    // Ids of 0 and below count as not given: area 12 with quest 0 becomes area 12 and quest -1,
    // while a missing area becomes the special one.
    const auto idOr = [](int32_t id, int other) { return id > 0 ? id : other; };
    return {.type = MapGoal::TRANSITION_GUIDE,
            .areaId = idOr(link.areaId, MstAreaModel::SPECIAL_AREA_ID),
            .questId = idOr(link.questId, -1),
            .eventId = idOr(link.eventId, -1),
            .eventGroupId = idOr(link.eventGroupId, -1)};
}

void jump(RZSceneBase& screen, const TextAreaImageObject& link) {
    // Just the beginning is compared, so <sale=3> goes to the shop. No entry begins with another,
    // hence their order doesn't matter.
    constexpr std::pair<const char*, WayOut> kWays[] = {{"<area_map", WayOut::QuestMap},
                                                        {"<unlock_area_map", WayOut::QuestMap},
                                                        {"<gasha", WayOut::Gacha},
                                                        {"<sale=", WayOut::Shop},
                                                        {"<exchange=", WayOut::ItemExchange},
                                                        {"<run_game", WayOut::RunGame}};
    if (link.target.starts_with("<vincla_deck_edit")) {
        // This target needs a scene made for the event, so it is handled apart from the ways. If
        // none can be made, the player stays where he is.
        if (RZSceneBase* const crews = ScreenEntries::raidCrews.create(link.eventId)) {
            screen.replaceScene(crews);
        }
        return;
    }
    const auto way = std::ranges::find_if(
        kWays, [&](const auto& known) { return link.target.starts_with(known.first); });
    if (way != std::end(kWays)) {
        // Stored before the screen is left, whichever way was found; an id of 0 or below leaves
        // the last one as it was.
        if (link.gashaId > 0) {
            GashaOffers::setLastSeen(link.gashaId);
        }
        WaysOut::leave(screen, way->second, goalOf(link));
    }
}

}  // namespace

bool NoticeLinks::hasDetails(const AppInformationModel& notice) {
    const int destination = notice.destination;
    // These are 0 and 102 to 110, less 105 and 107, which have screens of their own: 104 opens the
    // text, 105 is left to follow().
    return destination == DETAILS ||
           (destination >= EVENT_DETAILS && destination <= LAST_EVENT_DETAILS &&
            destination != BOARD_GAME_EVENT_NEWS && destination != ARENA_EVENT_NEWS);
}

bool NoticeLinks::isLink(const AppInformationModel& notice) {
    constexpr int kPictureOnly = 5;
    return notice.destination != kPictureOnly;
}

bool NoticeLinks::isOfBoardGame(const AppInformationModel& notice) {
    return notice.destination == BOARD_GAME_NEWS || notice.destination == BOARD_GAME_EVENT_NEWS;
}

void NoticeLinks::follow(RZSceneBase& screen, const AppInformationModel& notice) {
    // The numbers that hasDetails() accepts end in the default and do nothing here, so a caller
    // has to ask it first and open the text itself.
    switch (notice.destination) {
    case IMPORTANT_NEWS: openPage(screen, NoticePage::Operators); break;
    case PAGE: execUrlScheme(notice.url->c_str()); break;
    case BOARD_GAME: leaveFor(screen, WayOut::BoardGame); break;
    case BOARD_GAME_NEWS:
    case BOARD_GAME_EVENT_NEWS: openPage(screen, NoticePage::BoardGame); break;
    case ARENA_NEWS:
    case ARENA_EVENT_NEWS:
        screen.pushScene(ScreenEntries::arenaNews.create({.seasonId = notice.zurovezEraroId}));
        break;
    case CAMPAIGNS: openPage(screen, NoticePage::Campaigns); break;
    case OLD_EVENTS: openPage(screen, NoticePage::OldEvents); break;
    case COLOSSEUM: screen.pushScene(ScreenEntries::colosseumSchedule.create()); break;
    case SUPER_EVOLUTION: openPage(screen, NoticePage::SuperEvolutions); break;
    default: break;
    }
}

void NoticeLinks::follow(RZSceneBase& screen, const TextAreaImageObject& link, int64_t gashaId) {
    // The gashaId argument counts for GASHA_RATE alone; a jump takes its gacha from the link.
    switch (link.kind) {
    case TextAreaImageObject::URL: execUrlScheme(link.target.c_str()); break;
    case TextAreaImageObject::TWITTER: execUrlScheme(KorvelCommon::m_twitter_url.c_str()); break;
    case TextAreaImageObject::FACEBOOK: execUrlScheme(KorvelCommon::m_facebook_url.c_str()); break;
    case TextAreaImageObject::NAVER_CAFE:
        execUrlScheme(KorvelCommon::m_naver_cafe_url.c_str());
        break;
    case TextAreaImageObject::SCENE: openPage(screen, NoticePage::Operators); break;
    case TextAreaImageObject::GASHA_RATE:
        screen.replaceScene(ScreenEntries::gashaRates.create(gashaId));
        break;
    case TextAreaImageObject::CHARACTER:
        CharacterVisit::highest()
            .ofKind(static_cast<int>(link.characterId),
                    {.levelLimitBreaks = link.limitBreak,
                     .illustCharacterId = static_cast<int>(link.illustId),
                     .effectPencilStep = link.effect})
            .open(screen);
        break;
    case TextAreaImageObject::JUMP: jump(screen, link); break;
    case TextAreaImageObject::SERIAL: break;
    }
}
