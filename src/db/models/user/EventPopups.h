/*
 * Declares stored values as constant objects that are called like functions. A getter holds the
 * key, the fallback, the store and the write mode, and its setter is built from it. Event popups
 * keep the id of the event last shown and the time, and some also the event that was turned off.
 * The comeback gachas use families of values, one for each id under a common prefix.
 */
#pragma once

#include "db/models/StoredValue.h"

// For which event each opening popup was last shown, when, and for which one the player turned it
// off. -1 stands for never.
class EventPopups {
public:
    // The arena.
    static constexpr StoredValue<int> getZurovezEraroOpenedPopupEventId{
        "zurovez_eraro_opened_popup_event_id", -1, Store::Alternate, Write::Later};
    // Taking the getter as its source keeps key and store the same for reading and writing.
    static constexpr StoredUpdate<int> setZurovezEraroOpenedPopupEventId{
        getZurovezEraroOpenedPopupEventId};
    static constexpr StoredValue<int64_t> getZurovezEraroOpenedPopupTime{
        "zurovez_eraro_opened_popup_time", -1, Store::Alternate, Write::Later};
    // The getter has to stand above its setter, since a constexpr member can only be initialised
    // from one already defined.
    static constexpr StoredUpdate<int64_t> setZurovezEraroOpenedPopupTime{
        getZurovezEraroOpenedPopupTime};
    // Holds an event id and not a flag: after 12 is stored, a later event 13 no longer equals it.
    static constexpr StoredValue<int> getZurovezEraroOpenedPopupNoDispEventId{
        "zurovez_eraro_opened_popup_no_disp_event_id", -1, Store::Alternate, Write::Later};
    static constexpr StoredUpdate<int> setZurovezEraroOpenedPopupNoDispEventId{
        getZurovezEraroOpenedPopupNoDispEventId};

    // The arena's grand party.
    static constexpr StoredValue<int> getZurovezEraroGpOpenedPopupEventId{
        "zurovez_eraro_gp_opened_popup_event_id", -1, Store::Alternate, Write::Later};
    // The grand party has keys of its own, so a write here leaves the arena's event id untouched.
    static constexpr StoredUpdate<int> setZurovezEraroGpOpenedPopupEventId{
        getZurovezEraroGpOpenedPopupEventId};
    static constexpr StoredValue<int64_t> getZurovezEraroGpOpenedPopupTime{
        "zurovez_eraro_gp_opened_popup_time", -1, Store::Alternate, Write::Later};
    static constexpr StoredUpdate<int64_t> setZurovezEraroGpOpenedPopupTime{
        getZurovezEraroGpOpenedPopupTime};
    static constexpr StoredValue<int> getZurovezEraroGpOpenedPopupNoDispEventId{
        "zurovez_eraro_gp_opened_popup_no_disp_event_id", -1, Store::Alternate, Write::Later};
    static constexpr StoredUpdate<int> setZurovezEraroGpOpenedPopupNoDispEventId{
        getZurovezEraroGpOpenedPopupNoDispEventId};

    // The assault rumble.
    static constexpr StoredValue<int> getAssaultRumbleOpenedPopupEventId{
        "assault_rumble_opened_popup_event_id", -1, Store::Alternate, Write::Later};
    // The fallback of -1 differs from any real event id, so the first event counts as new.
    static constexpr StoredUpdate<int> setAssaultRumbleOpenedPopupEventId{
        getAssaultRumbleOpenedPopupEventId};
    static constexpr StoredValue<int64_t> getAssaultRumbleOpenedPopupTime{
        "assault_rumble_opened_popup_time", -1, Store::Alternate, Write::Later};
    static constexpr StoredUpdate<int64_t> setAssaultRumbleOpenedPopupTime{
        getAssaultRumbleOpenedPopupTime};
    static constexpr StoredValue<int> getAssaultRumbleOpenedPopupNoDispEventId{
        "assault_rumble_opened_popup_no_disp_event_id", -1, Store::Alternate, Write::Later};
    // Separate from the event last shown, so turning the popup off does not overwrite that record.
    static constexpr StoredUpdate<int> setAssaultRumbleOpenedPopupNoDispEventId{
        getAssaultRumbleOpenedPopupNoDispEventId};

    // The alliance raid, whose turned-off event counts as shown.
    static constexpr StoredValue<int> getVinclaBattleOpenedPopupEventId{
        "vincla_battle_opened_popup_event_id", -1, Store::Alternate, Write::Later};
    // The raid has no third value for a turned-off event. Once an id is stored here, shown and
    // turned off cannot be told apart.
    static constexpr StoredUpdate<int> setVinclaBattleOpenedPopupEventId{
        getVinclaBattleOpenedPopupEventId};
    static constexpr StoredValue<int64_t> getVinclaBattleOpenedPopupTime{
        "vincla_battle_opened_popup_time", -1, Store::Alternate, Write::Later};
    static constexpr StoredUpdate<int64_t> setVinclaBattleOpenedPopupTime{
        getVinclaBattleOpenedPopupTime};

    // The comeback gachas, each by itself.
    static constexpr StoredValues<int64_t> getComebackGashaPopupTime{
        "comeback_gasha_popup_time_key_", -1, Store::Alternate, Write::Later};
    // Needs the gacha's id besides the time, since the id completes the key: prefix plus 42 for
    // gacha 42.
    static constexpr StoredUpdates<int64_t> setComebackGashaPopupTime{getComebackGashaPopupTime};
    // A flag is enough here because the key already names the gacha. Without an entry the popup is
    // not turned off.
    static constexpr StoredValues<bool> getComebackGashaPopupNoDisplayFlag{
        "comeback_gasha_popup_no_display_key_", false, Store::Alternate, Write::Later};
    static constexpr StoredUpdates<bool> setComebackGashaPopupNoDisplayFlag{
        getComebackGashaPopupNoDisplayFlag};
};
