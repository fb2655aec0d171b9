/*
 * Keeps what the adventure menu's reply tells of the player's arena, and derives from it how many
 * challenges are left and which matches are open. The getters work on the state that the last
 * reply left, without asking the server themselves. Before a reply, and after empty(), both
 * challenge counts are kUnknown and no match is usable.
 */
#include "data/arena/ZurovezEraroAttention.h"

#include <algorithm>

#include "data/user/Login.h"
#include "db/models/master/arena/MstZurovezEraroGpModel.h"
#include "framework/json/ServerObject.h"

namespace {

constexpr const char* kTutorialDone = "0-1";

}  // namespace

ZurovezEraroAttention& ZurovezEraroAttention::getInstance() {
    static ZurovezEraroAttention instance;
    return instance;
}

void ZurovezEraroAttention::empty() {
    m_stageNum = m_dailyBattleCount = 0;
    m_gpChallengeCount = m_assaultRumbleChallengeCount = kUnknown;
    m_tutorialStep.clear();
    m_isRivalMatchUnlocked = false;
}

void ZurovezEraroAttention::requestAdventureMenuDispInfo(RZHttpAgent& agent, AsyncCallback done) {
    callServer(
        agent, {.path = "/adventure_menu"}, [this](const JsonTree& reply) { take(reply); },
        std::move(done));
}

void ZurovezEraroAttention::take(const JsonTree& reply) {
    // What is null stays as it was.
    const ServerObject root(reply);
    if (!root.isNull("zurovez_eraro")) {
        const ServerObject arena = root.object("zurovez_eraro");
        m_stageNum = static_cast<int>(arena.integer("stage_num"));
        m_dailyBattleCount = static_cast<int>(arena.integer("daily_battle_count"));
    }
    // Both events have the same form, so one reader serves them; a null event leaves its count
    // alone.
    const auto countOf = [&root](const char* name, int& count) {
        if (!root.isNull(name)) {
            count = static_cast<int>(root.object(name).integer("daily_challenge_count"));
        }
    };
    countOf("zurovez_eraro_gp", m_gpChallengeCount);
    countOf("assault_rumble_event", m_assaultRumbleChallengeCount);
    if (!root.isNull("pirates_record")) {
        const ServerObject record = root.object("pirates_record");
        // A record without a step means that the tutorial is over. That differs from the empty
        // step before any reply, which opens nothing.
        m_tutorialStep = record.isNull("current_tutorial_progress")
                             ? kTutorialDone
                             : record.text("current_tutorial_progress");
        m_isRivalMatchUnlocked = record.flag("rival_match_unlocked");
    }
}

int ZurovezEraroAttention::getRemainZurovezEraroGPDailyChallengeCount() const {
    const auto event =
        MstZurovezEraroGpModel::createBeingHeldZurovezEraroGpModel(Login::getServerTime());
    // The limit belongs to the event held at the server's time, so without one nothing is left.
    // With a limit of 5 and 6 challenges counted the result is 0, not -1.
    return m_gpChallengeCount == kUnknown || !event
               ? 0
               : std::max(event->maxDailyChallengeCount - m_gpChallengeCount, 0);
}

int ZurovezEraroAttention::getRemainAssaultRumbleDailyChallengeCount() const {
    constexpr int kDailyChallenges = 3;
    // Unknown is -1 and has to be caught first, or 3 - (-1) would promise 4 challenges.
    return m_assaultRumbleChallengeCount == kUnknown
               ? 0
               : std::max(kDailyChallenges - m_assaultRumbleChallengeCount, 0);
}

bool ZurovezEraroAttention::isSingleMatchUsable() const {
    // Steps are compared as text, not by rank: "5" and "6" open single matches alone, "8" and
    // "0-1" both kinds.
    return isRivalMatchUsable() || m_tutorialStep == "5" || m_tutorialStep == "6";
}

bool ZurovezEraroAttention::isRivalMatchUsable() const {
    return m_tutorialStep == kTutorialDone || m_tutorialStep == "8";
}
