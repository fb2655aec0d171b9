/*
 * Fetches the probability tables of a gacha, turns the JSON into GashaRates, and lists the draws
 * that gachas have. getEntries reads the draws from each gacha's own row and marks what comes next
 * by the state in StepUpGashaManager. An entry holds the gacha and the draw that request takes;
 * request makes the query from them, parses each set in the reply and hands all sets to the
 * callback.
 */
#include "data/gacha/GashaRates.h"

#include <algorithm>
#include <memory>

#include "data/gacha/StepUpGashaManager.h"
#include "data/user/UserUniqueGashaDataManager.h"
#include "framework/json/JsonTree.h"
#include "framework/json/ServerObject.h"

namespace {

GashaRates::Rarity readRarity(const ServerObject& json) {
    return {static_cast<int>(json.integer("rarity_id")), json.flag("is_rarity_plus")};
}

GashaRates readRates(yajl_val json, const std::string& description) {
    using Category = GashaRates::Category;
    // The order here is the order of rates.groups, whatever order the JSON has.
    static constexpr std::pair<const char*, Category> kCategories[] = {
        {"red", Category::Red}, {"gold", Category::Gold}, {"silver", Category::Silver}};
    const ServerObject set(json);
    GashaRates rates{.title = set.text("title"), .description = description};
    for (const yajl_val entry : set.items("trademark_probabilities")) {
        const ServerObject trademark(entry);
        rates.trademarks.emplace(static_cast<int>(trademark.integer("trademark_id")),
                                 trademark.text("probability"));
    }
    const ServerObject rarities = set.object("rarity_probabilities");
    const ServerObject characters = set.object("character_probabilities");
    for (const auto& [name, category] : kCategories) {
        // A category named in just one of the two objects still gets its group; only one missing
        // from both is left out.
        if (!rarities.has(name) && !characters.has(name)) {
            continue;
        }
        const ServerObject shares = rarities.object(name);
        GashaRates::Group group{category, shares.text("probability")};
        for (const yajl_val entry : shares.items("data")) {
            const ServerObject share(entry);
            group.rarities.emplace(
                readRarity(share),
                GashaRates::Share{share.text("probability"),
                                  static_cast<int>(share.integer("character_count"))});
        }
        for (const yajl_val entry : characters.object(name).items("data")) {
            const ServerObject list(entry);
            // Only the first list of a rarity fills its characters. For a repeated rarity
            // try_emplace adds nothing, and the loop below runs over an empty span, so no
            // character is listed twice that way.
            const auto [place, isAdded] = group.characters.try_emplace(readRarity(list));
            for (const yajl_val one :
                 isAdded ? list.items("probabilities") : std::span<const yajl_val>()) {
                const ServerObject character(one);
                place->second.push_back({static_cast<int>(character.integer("character_id")),
                                         character.text("probability"),
                                         character.text("immersive_illust_character_name")});
            }
        }
        rates.groups.push_back(std::move(group));
    }
    return rates;
}

// Joins the parts that are set. A continuous draw of step 3 for first-timers gives
// "?continuous=true&step=3&only_first=true"; a default Draw gives an empty string, so the path
// stays bare.
std::string queryOf(const GashaRates::Draw& draw) {
    std::string query;
    const auto add = [&query](const std::string& part) {
        query += (query.empty() ? "?" : "&") + part;
    };
    if (draw.isContinuous) {
        add("continuous=true");
    }
    if (draw.step > 0) {
        add("step=" + std::to_string(draw.step));
    }
    // The flag only narrows down the other parts, so it is never sent alone.
    if (draw.isOnlyFirst && !query.empty()) {
        add("only_first=true");
    }
    return query;
}

// Of the draws of one gacha, which is the next.
void markNext(std::vector<GashaRates::Entry>& entries) {
    const auto& steps = StepUpGashaManager::getInstance();
    // Needs at least one entry, which getEntries makes sure of, and takes the id of the first for
    // all of them.
    const int64_t id = entries.front().gasha.uniqueId;
    const int step = steps.getStepOfStepUpGasha(id);
    const bool isFirstTime = steps.getLoopOfStepUpGasha(id) <= 0;
    const bool hasFirst = std::ranges::any_of(entries, [step](const GashaRates::Entry& entry) {
        return entry.draw.isContinuous && entry.draw.step == step && entry.draw.isOnlyFirst;
    });
    GashaRates::Entry* lowest = nullptr;
    bool isFound = false;
    for (GashaRates::Entry& entry : entries) {
        // Single draws don't depend on the step, so they are marked in any case, next to the
        // continuous one chosen below.
        if (!entry.draw.isContinuous) {
            entry.isNext = true;
        } else if (entry.draw.step == step) {
            // In the first loop a first-time draw wins if this step has one. In later loops, or
            // when the step has none, the ordinary draw is marked instead.
            entry.isNext = entry.draw.isOnlyFirst == (isFirstTime && hasFirst);
            isFound |= entry.isNext;
        } else if (!lowest || entry.draw.step < lowest->draw.step) {
            lowest = &entry;
        }
    }
    // If no draw of the current step was marked, the lowest of the other steps stands in. With
    // draws for steps 1 to 3 and a current step of 5, step 1 is marked.
    if (!isFound && lowest) {
        lowest->isNext = true;
    }
}

}  // namespace

void GashaRates::request(const MstGashaModel& gasha, const Draw& draw, RZHttpAgent& agent,
                         const Done& done) {
    // The row holds several descriptions, and the kind of draw picks one: "default" for a single
    // draw, "step" for a continuous one with a step, "continuous" for one without. All sets of the
    // reply get the same text.
    const JsonTree texts(gasha.probabilityDescriptionTextsJson.value());
    const std::string description = ServerObject(texts).text(!draw.isContinuous ? "default"
                                                             : draw.step > 0    ? "step"
                                                                                : "continuous");
    // Filled by read and emptied by the completion callback. Both hold the pointer, so the vector
    // doesn't depend on this call's locals.
    const auto sets = std::make_shared<std::vector<GashaRates>>();
    const auto read = [=](yajl_val reply) {
        const ServerObject all = ServerObject(reply).object("probabilities");
        using Names = std::vector<const char*>;
        // The sets are stored in this order, so the bonus set follows the continuous one when the
        // reply has both.
        for (const char* name :
             draw.isContinuous ? Names{"continuous", "bonus"} : Names{"single"}) {
            if (all.has(name)) {
                sets->push_back(readRates(all.member(name), description));
            }
        }
    };
    callServer(agent,
               {.path = "/gacha_probabilities/" + std::to_string(gasha.uniqueId.value()) + ".json" +
                        queryOf(draw)},
               read, [sets, done](RZHttpAgent& same, ASYNC_RESULT result) {
                   // The sets are moved out, so they can be handed over just once. The list is
                   // empty if no set was read.
                   done(same, result, std::move(*sets));
               });
}

std::vector<GashaRates::Entry> GashaRates::getEntries(int64_t gashaId, int64_t now) {
    std::vector<Entry> all;
    for (const MstGashaModel& gasha :
         UserUniqueGashaDataManager::getInstance().getAvailableRareGashaModels(now)) {
        // An id of 0 or less asks for all gachas. Those whose free ten draws are used up are
        // skipped even when asked for by id.
        if ((gashaId > 0 && gasha.uniqueId != gashaId) ||
            GashaOffers::isUsedUp(gasha.uniqueId, now)) {
            continue;
        }
        std::vector<Entry> entries;
        const JsonTree draws(gasha.drawContents.value());
        for (const yajl_val entry : arrayItems(draws)) {
            const ServerObject draw(entry);
            entries.push_back({gasha,
                               draw.text("title"),
                               {draw.flag("is_continuous"), static_cast<int>(draw.integer("step")),
                                draw.flag("only_first")}});
        }
        if (!entries.empty()) {
            markNext(entries);
            std::ranges::move(entries, std::back_inserter(all));
        }
    }
    return all;
}
