/*
 * Decides which events are announced to the player and puts their popups into the queue of
 * greetings. Each event has a question, which compares the current id and day with what was
 * stored, and an announcement, which shows the popup and stores that it was seen. The raid and the
 * three arena events share the Event table entries, while the comeback gacha and the board game
 * keep their own records. The question is asked first, but the announcement looks the event up
 * again.
 */
#include "scenes/greetings/EventGreetings.h"

#include "data/arena/ArenaSeason.h"
#include "data/boardgame/BoardAreas.h"
#include "data/boardgame/BoardRecord.h"
#include "data/boardgame/MapGameEventDataManager.h"
#include "data/gacha/OfferedGasha.h"
#include "data/raid/VinclaBattleEventDataManager.h"
#include "data/user/Login.h"
#include "data/user/UserUniqueGashaDataManager.h"
#include "db/models/master/arena/MstAssaultRumbleEventModel.h"
#include "db/models/master/arena/MstZurovezEraroGpModel.h"
#include "db/models/user/EventPopups.h"
#include "db/models/user/MapGameSettings.h"
#include "db/models/user/TutorialContentLockUtility.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "framework/core/UtilityForDateTime.h"
#include "scenes/greetings/AnnouncementPopup.h"
#include "scenes/greetings/Greetings.h"
#include "scenes/greetings/NewsPictures.h"
#include "text/common.h"
#include "text/worldmap.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/scene/WaysOut.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/util/TimeText.h"

using engine::Sprite;
using namespace rzresource::worldmap;
using Unlock = MstUnlockLevelModel;

namespace {

// ---- which events are told of -------------------------------------------------------------------

// The day decides, but a new event is told at once.
bool isDue(int64_t id, int64_t turnedOff, int64_t lastId, int64_t lastTime) {
    // The stored time of an event that was never shown. It makes the event due whatever the day.
    constexpr int64_t kNever = -1;
    // An id of 0 stands for no event and is never due. If event 7 was shown today, 7 waits for the
    // next day, but 8 is due at once. If 7 was turned off, it stays silent until another id comes.
    return id > 0 && id != turnedOff &&
           (lastTime == kNever || id != lastId ||
            UtilityForDateTime::isDayChanged(lastTime, Clock::wallSeconds()));
}

int64_t findRaid() {
    const VinclaBattleEventDataManager& raids = VinclaBattleEventDataManager::getInstance();
    const auto event = raids.displayableEvents.current();
    // Being displayable is not enough, the raid must also be active. Otherwise the result is 0,
    // which isDue refuses.
    return event && raids.isEventActive() ? event->serverId.value() : 0;
}

std::optional<MstZurovezEraroStageModel> findArenaStage() {
    const ArenaSeason& season = ArenaSeason::getInstance();
    // Outside the matches there is no stage, so findArena gives 0 and nothing is announced.
    return season.getState() == ArenaSeason::State::Matches ? season.getStage() : std::nullopt;
}

int64_t findArena() {
    const auto stage = findArenaStage();
    return stage ? stage->serverId.value() : 0;
}

// Binds an event to its stored values, so that isNew reads exactly what tell and the popup's
// buttons write. A further event needs only another constant of this type and its pair of
// functions.
struct Event {
    Unlock::UNLOCK_CATEGORY category;
    int64_t (*findId)();
    // References, so set changes the stored value itself, even though the Event is const.
    const StoredValue<int64_t>& shownAt;
    const StoredValue<int>& turnedOff;
    const StoredValue<int>* shownId;  // null where only the day counts
    WayOut way;

    bool isNew() const {
        // Asked first, so that locked content is never looked up or announced.
        if (!TutorialContentLockUtility::isUnlockContentCategory(category)) {
            return false;
        }
        const int64_t id = findId();
        // Without a stored id the current one is compared with itself, and only the day counts. A
        // raid that starts on the day another was announced therefore waits until the next day.
        return isDue(id, turnedOff(), shownId ? (*shownId)() : id, shownAt());
    }

    void tell(Greetings& queue, const AnnouncementPopup& popup) const {
        // Looked up once and then captured, so the button turns off the event that was announced,
        // even if another has begun by the time it is pressed.
        const auto id = static_cast<int>(findId());
        // Capturing this is possible because the events are constants that live as long as the
        // program. An Event on the stack would be gone before the button is pressed.
        const auto goThere = [this, screen = &queue.getScreen()] { WaysOut::leave(*screen, way); };
        queue.show(popup.create(goThere, {}, [this, id] { turnedOff.set(id); }));
        // Stored when the popup is shown, not when it is answered. Closing it therefore needs no
        // callback of its own.
        shownAt.set(Clock::wallSeconds());
        if (shownId) {
            shownId->set(id);
        }
    }
};

const Event kRaid{Unlock::UNLOCK_CATEGORY_VINCLA_BATTLE,
                  findRaid,
                  EventPopups::getVinclaBattleOpenedPopupTime,
                  EventPopups::getVinclaBattleOpenedPopupEventId,
                  nullptr,
                  WayOut::AllianceRaid};
const Event kArena{Unlock::UNLOCK_CATEGORY_ZUROVEZ_ERARO,
                   findArena,
                   EventPopups::getZurovezEraroOpenedPopupTime,
                   EventPopups::getZurovezEraroOpenedPopupNoDispEventId,
                   &EventPopups::getZurovezEraroOpenedPopupEventId,
                   WayOut::Arena};
const Event kGrandParty{
    Unlock::UNLOCK_CATEGORY_ZUROVEZ_ERARO_GP,
    [] { return MstZurovezEraroGpModel::findCurrentId(Login::getServerTime()); },
    EventPopups::getZurovezEraroGpOpenedPopupTime,
    EventPopups::getZurovezEraroGpOpenedPopupNoDispEventId,
    &EventPopups::getZurovezEraroGpOpenedPopupEventId,
    WayOut::ArenaGrandParty};
const Event kArenaEvent{
    Unlock::UNLOCK_CATEGORY_ASSAULT_RUMBLE,
    [] { return MstAssaultRumbleEventModel::findCurrentId(Login::getServerTime()); },
    EventPopups::getAssaultRumbleOpenedPopupTime,
    EventPopups::getAssaultRumbleOpenedPopupNoDispEventId,
    &EventPopups::getAssaultRumbleOpenedPopupEventId,
    WayOut::AllianceArenaEvent};

// ---- how they look ------------------------------------------------------------------------------

AnnouncementPopup announceArena(const char* button, const std::string& text,
                                std::vector<engine::Node*> pictures) {
    // The arena events share the close and never labels and differ in the button's picture, the
    // text and the pictures above it.
    return {.go = {.picture = button},
            .closeText = ZUROVEZ_ERARO_OPENED_POPUP_BUTTON_CLOSE,
            .neverText = ZUROVEZ_ERARO_OPENED_POPUP_BUTTON_NODISP,
            .rows = std::move(pictures),
            .text = text};
}

// Stages 2 to 5 have headers of their own. Stage 1 and any unknown number get the header of
// preliminary A.
const char* arenaHeaderOf(int stage) {
    switch (stage) {
    case 2: return ZUROVEZ_ERARO_OPENED_POPUP_PRELIMINARY_B_HEADER.get();
    case 3: return ZUROVEZ_ERARO_OPENED_POPUP_PRELIMINARY_C_HEADER.get();
    case 4: return ZUROVEZ_ERARO_OPENED_POPUP_PRELIMINARY_EXHIBITION_HEADER.get();
    case 5: return ZUROVEZ_ERARO_OPENED_POPUP_PRELIMINARY_FINAL_HEADER.get();
    default: return ZUROVEZ_ERARO_OPENED_POPUP_PRELIMINARY_A_HEADER.get();
    }
}

// ---- the gacha and the board game ---------------------------------------------------------------

int64_t findComebackGacha() {
    return UserUniqueGashaDataManager::getInstance().getCurrentComebackGashaId(
        Login::getServerTime());
}

// A snapshot of the running event, so that the popup and its callbacks work with the same values.
struct BoardGame {
    int id = 0;
    std::string daysLeft;  // empty on the last day
    std::string timeLeft;
};

std::optional<BoardGame> findBoardGame() {
    constexpr int64_t kDay = 86'400;
    const MapGameEventDataManager& games = MapGameEventDataManager::getInstance();
    const auto event = games.displayableEvents.current();
    if (!event || !games.isEventActive()) {
        return std::nullopt;
    }
    const int64_t now = Clock::wallSeconds();
    const int64_t end = event->endAt->timeStamp();
    return BoardGame{
        static_cast<int>(event->serverId.value()),
        end - now > kDay ? UtilityForDateTime::aboutLeftTimeStr(now, end) : std::string(),
        UtilityForDateTime::limitTimeStr(now, event->startAt->timeStamp(), end)};
}

engine::Node* createLine(const std::string& text, FontCodes::FONT_COLOR color,
                         FontCodes::FONT_PATTERN pattern) {
    constexpr int kWidth = 272;
    constexpr int kHeight = 20;
    RZSlideText* line = RZSlideText::create(
        text, {.width = kWidth, .height = kHeight, .pattern = pattern, .color = color});
    // The line is started here, so callers can put it into the rows as it is.
    line->startInnerScheduler();
    return line;
}

// Where a voyage that was broken off will go on.
std::vector<engine::Node*> createVoyageLines() {
    BoardRecord& record = BoardRecord::getInstance();
    // The record is asked whether it exists before its play is read. No record, an unknown area
    // and an area without a name all end in an empty list, which adds no rows.
    const auto area = record.exists() ? BoardAreas::find(record.play().mapGameId) : std::nullopt;
    if (!area || area->row.name->empty()) {
        return {};
    }
    constexpr auto kPattern = FontCodes::FONT_PATTERN_12;
    return {
        createLine(rzresource::common::INTERRUPTION_ATTENTION, FontCodes::FONT_COLOR_RED, kPattern),
        createLine(area->row.name, FontCodes::FONT_COLOR_NORMAL, kPattern),
        createLine(area->row.subName, FontCodes::FONT_COLOR_NORMAL, kPattern)};
}

}  // namespace

// Any event may end between the question whether it is new and the announcement.

bool isRaidNew() {
    return kRaid.isNew();
}

void tellOfRaid(Greetings& queue) {
    const auto event = VinclaBattleEventDataManager::getInstance().displayableEvents.current();
    if (!event) {
        return;
    }
    kRaid.tell(queue, {.go = {.label = VINCLA_BATTLE_OPENED_POPUP_BUTTON},
                       .closeText = VINCLA_BATTLE_OPENED_POPUP_BUTTON_CLOSE,
                       .neverText = VINCLA_BATTLE_OPENED_POPUP_BUTTON_NODISP,
                       .rows = {Sprite::create(VINCLA_BATTLE_OPENED_POPUP_TITLE.get()),
                                Sprite::create(event->bannerFileName)},
                       .text = VINCLA_BATTLE_OPENED_POPUP_DESC});
}

bool isArenaNew() {
    return kArena.isNew();
}

void tellOfArena(Greetings& queue) {
    // The final follows the exhibition as stage 5, as in arenaHeaderOf. Stages 4 and 5 share one
    // text, the others get the preliminary one.
    constexpr int kExhibition = 4;
    const auto stage = findArenaStage();
    if (!stage) {
        return;
    }
    const int number = stage->stageNum;
    const std::string text = number == kExhibition || number == kExhibition + 1
                                 ? ZUROVEZ_ERARO_OPENED_POPUP_DESC_FINAL_AND_EXHIBITION.get()
                                 : ZUROVEZ_ERARO_OPENED_POPUP_DESC_PRELIMINARY.get();
    kArena.tell(queue, announceArena(ZUROVEZ_ERARO_OPENED_POPUP_BUTTON.get(), text,
                                     {Sprite::create(arenaHeaderOf(number)),
                                      NewsPictures::ofEvent({12, 107})}));
}

bool isGrandPartyNew() {
    return kGrandParty.isNew();
}

void tellOfGrandParty(Greetings& queue) {
    kGrandParty.tell(queue,
                     announceArena("grand_party_btn_appeal.png", ZUROVEZ_ERARO_GP_LOGIN_POPUP,
                                   {Sprite::create("grand_party_banner_appeal.png")}));
}

bool isArenaEventNew() {
    return kArenaEvent.isNew();
}

void tellOfArenaEvent(Greetings& queue) {
    kArenaEvent.tell(queue,
                     announceArena("assault_rumble_btn_appeal.png", ASSAULT_RUMBLE_LOGIN_POPUP,
                                   {Sprite::create("assault_rumble_banner_appeal.png")}));
}

bool isComebackGachaNew() {
    const int64_t id = findComebackGacha();
    // The flag and the time are stored for each gacha id, so Event does not fit here. Passing -1
    // as turned off and the id as the last one disables those two tests of isDue, which leaves the
    // valid id and the day.
    return id > 0 && !EventPopups::getComebackGashaPopupNoDisplayFlag(id) &&
           isDue(id, -1, id, EventPopups::getComebackGashaPopupTime(id));
}

void tellOfComebackGacha(Greetings& queue) {
    // One lookup serves the picture and the callbacks, so all of them mean the same gacha.
    const int64_t id = findComebackGacha();
    const auto never = [id] { EventPopups::setComebackGashaPopupNoDisplayFlag(id, true); };
    const auto goThere = [screen = &queue.getScreen(), id] {
        // Stored before leaving, so the id is already in place when the way to the gachas is
        // taken.
        GashaOffers::setLastSeen(id);
        WaysOut::leave(*screen, WayOut::Gacha);
    };
    const AnnouncementPopup popup{.go = {.label = COMEBACK_GASHA_POPUP_BUTTON},
                                  .closeText = COMEBACK_GASHA_POPUP_BUTTON_CLOSE,
                                  .neverText = COMEBACK_GASHA_POPUP_BUTTON_NODISP,
                                  .rows = {NewsPictures::ofGacha(id)},
                                  .text = COMEBACK_GASHA_POPUP_DESC};
    queue.show(popup.create(goThere, {}, never));
    EventPopups::setComebackGashaPopupTime(id, Clock::wallSeconds());
}

bool isBoardGameNew() {
    const auto game = findBoardGame();
    // The days left are passed along with the id, and note below stores the same pair, so both
    // must come from findBoardGame.
    return game && MapGameSettings::checkDisplayEventPop(game->id, game->daysLeft);
}

void tellOfBoardGame(Greetings& queue) {
    const auto found = findBoardGame();
    if (!found) {
        return;
    }
    // The lambdas copy this game, since the buttons are pressed after the local result is gone.
    const BoardGame& game = *found;
    // Any answer counts as having seen it.
    const auto note = [game] { MapGameSettings::setDisplayedEventPop(game.id, game.daysLeft); };
    // Turning the popup off also notes this event as seen.
    const auto never = [note] {
        note();
        MapGameSettings::setDisableEventPop();
    };
    const auto goThere = [note, screen = &queue.getScreen()] {
        note();
        WaysOut::leave(*screen, WayOut::BoardGame);
    };
    // On the last day the empty label leaves out the button to hear no more, and the picture
    // changes as well.
    const bool isLastDay = game.daysLeft.empty();
    AnnouncementPopup popup{
        .go = {.picture = MAP_GAME_BTN_GO_EVENT.get()},
        .closeText = MAP_GAME_BTN_CLOSE,
        .neverText = isLastDay ? "" : MAP_GAME_BTN_CHECK.get(),
        .rows = {NewsPictures::ofEvent({11, 105}),
                 Sprite::create(isLastDay ? MAP_GAME_EVENT_LAST.get() : MAP_GAME_EVENT_NOW.get()),
                 createLine(formatText(REMAINING_TIME.get(), game.timeLeft),
                            FontCodes::FONT_COLOR_ORANGE, FontCodes::FONT_PATTERN_11),
                 createLine(MAP_GAME_ATTENTION, FontCodes::FONT_COLOR_NORMAL,
                            FontCodes::FONT_PATTERN_13)}};
    // Must happen before create, which reads the rows. The lines follow the general ones and are
    // absent when no voyage was broken off.
    std::ranges::copy(createVoyageLines(), std::back_inserter(popup.rows));
    // Closing carries note here, because showing this popup stores nothing by itself, unlike the
    // other announcements.
    queue.show(popup.create(goThere, note, never));
}
