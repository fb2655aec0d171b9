/*
 * Turns a master row of a trail character's event into a TrailEffect and works out the boost it
 * gives. load translates the type name into a kind, unpacks the JSON columns and copies the plain
 * ones, while specialBonus builds an effect that has no row. getBoost depends on isConditionMet,
 * which load leaves false, so the flag has to be set before the second value counts.
 */
#include "data/trail/TrailEffect.h"

#include <algorithm>
#include <cmath>

#include "db/master/MstTrailCharacterEvent.h"
#include "db/models/MasterTable.h"
#include "framework/json/JsonText.h"
#include "framework/json/ServerObject.h"
#include "framework/json/ValueMediator.h"
#include "text/trail_map.h"

namespace {

// In the order of TrailEffect::Kind from FoodAllOrNothing to WeakerBoss, because kindOf turns the
// position into the kind. A new name needs its kind at the same position.
constexpr const char* kKinds[] = {
    "TrailCharacterEvent::GetFavorite::AllOrNothing", "TrailCharacterEvent::GetFavorite::Multiple",
    "TrailCharacterEvent::GetTreasure::AllOrNothing", "TrailCharacterEvent::GetTreasure::Multiple",
    "TrailCharacterEvent::IncreaseBossLevel",         "TrailCharacterEvent::TrademarkBuff",
    "TrailCharacterEvent::TrademarkBuff::More",       "TrailCharacterEvent::DecreaseBossHp"};

TrailEffect::Kind kindOf(const std::string& name) {
    const auto* const kind = std::ranges::find(kKinds, name);
    return kind == std::end(kKinds) ? TrailEffect::Other
                                    : static_cast<TrailEffect::Kind>(kind - std::begin(kKinds));
}

}  // namespace

std::optional<TrailEffect> TrailEffect::load(int64_t eventId) {
    const auto* const row = masterRow<masterdb8::MstTrailCharacterEvent>(eventId);
    if (!row) {
        return std::nullopt;
    }
    TrailEffect effect{.kind = kindOf(row->trailCharacterEventType),
                       .id = eventId,
                       .characterEventId = static_cast<int>(row->trailGridEventId),
                       .name = row->name,
                       .pictures = rizud::alt_json::readTexts(row->illustFileNamesJson),
                       .descriptions = rizud::alt_json::readTexts(row->illustDescriptionsJson),
                       .description = row->description,
                       .price = row->favoriteCount,
                       .unlockLevel = row->unlockLevel,
                       .isFirst = row->unlockLevel < 2};
    const JsonTree values(row->effectsJson);
    for (const yajl_val value : arrayItems(values)) {
        effect.values.push_back(rizud::alt_json::ValueMediator::asDouble(value, 0));
    }
    effect.conditionEventId = static_cast<int>(
        ServerObject(JsonTree(row->conditionsJson)).integer("trail_grid_event_id", -1));
    return effect;
}

TrailEffect TrailEffect::specialBonus() {
    return {.kind = SpecialBonus,
            .characterEventId = 99,
            .name = rzresource::trail_map::SPECIAL_BONUS_EVENT_NAME,
            .pictures = {"trail_event_charaevent_scene_99.png"},
            .descriptions = {rzresource::trail_map::SPECIAL_BONUS_EVENT_DESCRIPTION}};
}

int TrailEffect::getBoost() const {
    // A boost counts only with exactly as many values as its kind needs, so a GrowingBoost with a
    // single value gives 0. With 0.1 and 0.05 it gives 10, and 15 once the condition is met.
    const size_t wanted = kind == Boost ? 1 : kind == GrowingBoost ? 2 : 0;
    if (wanted == 0 || values.size() != wanted) {
        return 0;
    }
    const double sum = values.front() + (kind == GrowingBoost && isConditionMet ? values[1] : 0);
    // Rounded, since a double can lie just below the whole number: 0.29 * 100 would be cut to 28.
    return static_cast<int>(std::lround(sum * 100));
}
