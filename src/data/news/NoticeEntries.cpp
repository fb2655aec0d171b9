/*
 * Asks the server for a named list of notices, turns it into NoticeEntry values and sees to their
 * pictures before handing the list over. requestNoticeEntries sends the call; its first callback
 * fills a shared vector through read, and its second, on success, registers the pictures with the
 * caller's controller and updates them if needed. Only then does done get the entries. readBoosts
 * works on a single entry and can be used without the request.
 */
#include "data/news/NoticeEntries.h"

#include "framework/core/KorvelCommon.h"
#include "framework/core/WeakPointer.h"
#include "framework/json/JsonText.h"
#include "framework/json/ServerObject.h"
#include "resources/TinyResourceController.h"

namespace {

NoticeEntry read(yajl_val json) {
    const ServerObject entry(json);
    // A missing category becomes -1 and not the 0 of the struct; either way it matches neither
    // CATEGORY_CAMPAIGN nor CATEGORY_BOARD_GAME.
    NoticeEntry notice{.category = static_cast<int>(entry.integer("category", -1)),
                       .title = entry.text("title"),
                       .description = entry.text("description"),
                       .image = entry.text("image"),
                       .resourceUri = entry.text("resource_uri"),
                       .hasFrame = entry.flag("frame_exists"),
                       .characterId = entry.integer("character", -1),
                       .rewardCharacterId = entry.integer("reward_character_id", -1),
                       .isRewardSecret = entry.flag("prior_notice"),
                       .seasonId = entry.integer("zurovez_eraro_id", -1),
                       .isSeasonActive = entry.flag("active_status"),
                       .period = entry.text("period")};
    for (const yajl_val part : entry.items("steering_information_campaign")) {
        const ServerObject step(part);
        notice.steps.push_back({.number = static_cast<int>(step.integer("sequence", -1)),
                                .title = step.text("title"),
                                .description = step.text("description"),
                                .image = step.text("campaign_image"),
                                .resourceUri = step.text("campaign_resource_uri")});
    }
    notice.boosts = readBoosts(entry);
    return notice;
}

// Entries and steps without a picture have an empty address, which is kept from the controller.
void require(TinyResourceController& pictures, const std::string& address) {
    if (!address.empty()) {
        pictures.requireResource(address);
    }
}

}  // namespace

std::vector<NoticeEntry::Boost> readBoosts(const ServerObject& entry) {
    std::vector<NoticeEntry::Boost> boosts;
    for (const yajl_val part : entry.items("event_boosts")) {
        const ServerObject boost(part);
        boosts.push_back({.description = boost.text("description"),
                          .promotion = boost.text("promotion_message"),
                          .cost = static_cast<int>(boost.integer("cost", -1)),
                          .characterIds = rizud::alt_json::readIds(boost.member("character_ids"))});
    }
    return boosts;
}

void requestNoticeEntries(const std::string& path, const std::string& listName,
                          TinyResourceController& pictures, RZHttpAgent& agent,
                          NoticeEntriesCallback done) {
    // Shared by both callbacks, which may run after this function has returned: readList fills the
    // vector and fetch reads it. For the same reason readList holds a copy of listName and not the
    // caller's reference.
    const auto entries = std::make_shared<std::vector<NoticeEntry>>();
    const auto readList = [entries, listName](yajl_val reply) {
        for (const yajl_val entry : ServerObject(reply).items(listName.c_str())) {
            entries->push_back(read(entry));
        }
    };
    // The screen may be gone by then, and the pictures with it.
    const auto fetch =
        whileAlive(&pictures, [&pictures, entries, done](RZHttpAgent& same, ASYNC_RESULT result) {
            if (result != ASYNC_RESULT_SUCCESS) {
                done(same, result, {});
                return;
            }
            pictures.attachCacheDirectry(KorvelCommon::m_steeringinfo_cache_dir);
            for (const NoticeEntry& entry : *entries) {
                require(pictures, entry.resourceUri);
                for (const NoticeEntry::Step& step : entry.steps) {
                    require(pictures, step.resourceUri);
                }
            }
            // The result of the download is dropped: even when pictures fail, done gets success
            // and the full list, since the text can be shown alone. activateResources comes first,
            // so it has run by the time done uses the pictures.
            const auto end = [&pictures, entries, done](RZHttpAgent& again, ASYNC_RESULT) {
                pictures.activateResources();
                done(again, ASYNC_RESULT_SUCCESS, *entries);
            };
            if (!pictures.needUpdateResources()) {
                end(same, ASYNC_RESULT_SUCCESS);
            } else {
                pictures.updateResources(same, end);
            }
        });
    callServer(agent, {.path = path}, readList, fetch);
}
