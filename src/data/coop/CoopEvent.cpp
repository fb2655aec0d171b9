/*
 * Keeps what the server last said about the co-op event and answers questions from that copy.
 * fetch() fills nearly all of it from one reply, while reportLesson() moves only the guide
 * forward, once the server has answered. Whether the event or its campaign runs is worked out from
 * the stored periods at each question, so the answer can change without a new fetch. empty()
 * brings everything back to the state before the first fetch.
 */
#include "data/coop/CoopEvent.h"

#include "data/character/CharacterDataManager.h"
#include "data/errand/GiftCall.h"
#include "framework/core/Clock.h"
#include "framework/json/JsonText.h"
#include "framework/json/ServerObject.h"
#include "net/http/HttpStatus.h"

CoopEvent& CoopEvent::getInstance() {
    static CoopEvent event;
    return event;
}

// A lesson of 0 counts as finished, so after this no guide is due until a fetch says otherwise.
void CoopEvent::empty() {
    m_season.reset();
    m_campaign.reset();
    m_furthest.clear();
    m_hasBadge = m_hasClearedOnce = false;
    m_stones = m_furthestMain = m_lesson = 0;
    m_lessonCharacter = 0;
}

void CoopEvent::fetch(RZHttpAgent& agent, AsyncCallback done) {
    const auto read = [this](const JsonTree& reply) {
        const ServerObject json(reply);
        m_season = MstCoopAdventureModel::createModel(json.integer("id"));
        m_campaign = MstCoopAdventureCampaignModel::createModel(json.integer("campaign_id"));
        m_hasBadge = json.flag("coop_badge");
        m_hasClearedOnce = json.flag("coop_quest_cleared_once");
        // A reply without progress gives -1, which hasFinishedLesson() takes as unfinished; a 0
        // from the server means finished.
        m_lesson = static_cast<int>(json.integer("tutorial_progress", -1));
        m_stones = static_cast<int>(json.integer("great_feast_stone_quantity"));
        m_furthestMain = static_cast<int>(json.integer("cleared_quest_max_sequence"));
        // Those that a reply lacks stay as they were.
        for (const yajl_val item : json.items("cleared_coop_quest_group_max_sequences")) {
            const ServerObject group(item);
            const int64_t id = group.integer("coop_quest_group_id", -1);
            const int64_t sequence = group.integer("sequence", -1);
            // A missing number reads as -1 and the entry is skipped. A sequence of 0 is kept, and
            // furthestOf() tells it apart from a group without an entry.
            if (id >= 0 && sequence >= 0) {
                m_furthest[id] = static_cast<int>(sequence);
            }
        }
        // An id without a model makes the whole fetch a failure, though the other values have been
        // taken over by then.
        return m_season ? ASYNC_RESULT_SUCCESS : ASYNC_RESULT_FAILURE;
    };
    callServer(agent,
               {.path = "/coop_adventures",
                .errorHandling = HTTPERROR_HANDLING_SELECT,
                .statusHandling = {{HTTP_STATUS_NEWS_FIRST, HTTPERROR_HANDLING_CALLBACK}},
                .offersRetry = true,
                .judge = judgeNews},
               read, std::move(done));
}

void CoopEvent::reportLesson(int step, uint64_t userCharacterId, RZHttpAgent& agent,
                             AsyncCallback done) {
    std::vector<rizud::alt_json::JsonMember> body{{"progress", step}};
    // 0 stands for no character, and the field is then left out of the body.
    if (userCharacterId != 0) {
        body.emplace_back("user_character_id", userCharacterId);
    }
    const auto read = [this, step](const JsonTree& reply) {
        // Set only when the reply is read, so a step that the server has not confirmed leaves the
        // guide where it was.
        m_lesson = step;
        // With several characters in the reply the last one stays; with none, the one known before
        // does.
        for (const yajl_val character : ServerObject(reply).items("user_characters")) {
            m_lessonCharacter = CharacterDataManager::takeCharacter(character);
        }
        return ASYNC_RESULT_SUCCESS;
    };
    callServerForGifts(agent,
                       {.path = "/coop_adventures/tutorial_progress",
                        .body = rizud::alt_json::jsonObject(body),
                        .statusHandling = {{HTTP_STATUS_NEWS_FIRST, HTTPERROR_HANDLING_CALLBACK}},
                        .judge = judgeNews},
                       read, std::move(done));
}

bool CoopEvent::isRunning() const {
    return m_season && m_season->isPeriodHolding(Clock::wallSeconds());
}

bool CoopEvent::hasCampaign() const {
    return m_campaign && m_campaign->isPeriodHolding(Clock::wallSeconds());
}

// A season code of 3 gives "item_icon_ooutage_stone_3.png"; without a season the number is 0.
std::string CoopEvent::stoneIcon() const {
    return "item_icon_ooutage_stone_" +
           std::to_string(m_season ? m_season->seasonCode.value() : 0) + ".png";
}

int CoopEvent::furthestOf(int64_t group) const {
    const auto found = m_furthest.find(group);
    return found == m_furthest.end() ? -1 : found->second;
}
