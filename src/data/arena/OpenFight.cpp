/*
 * Brings a fight from its record to the point where it can be fought, in steps that are each kept
 * before the next. goOn() looks at the record to choose the step: without a number it starts the
 * fight, with a number alone it fetches the description, and with a description or a report it is
 * done. Each reply comes back through end(), which calls goOn() again or tells the caller why it
 * stopped. Fights of a match take the same path, but are kept inside the match and survive some
 * failures that clear a single fight.
 */
#include "data/arena/OpenFight.h"

#include <memory>
#include <utility>

#include "data/arena/FightKind.h"
#include "data/character/CharacterDataManager.h"
#include "data/deck/ArenaDecks.h"
#include "data/user/UserDataManager.h"
#include "db/models/user/UserCharacterModel.h"
#include "db/models/user/UserConditionModel.h"
#include "framework/json/JsonText.h"
#include "framework/json/ServerObject.h"
#include "net/http/MarkedCall.h"

namespace {

constexpr const char* kNumber = "user_zurovez_eraro_battle_id";
constexpr const char* kMatchNumber = "user_zurovez_eraro_gp_match_id";

// Must be owned by a shared_ptr, since the callbacks of each call hold it through
// shared_from_this(). Nothing else keeps it alive between a request and its reply.
class Opening : public std::enable_shared_from_this<Opening> {
public:
    using Done = std::function<void(RZHttpAgent&, FightOpening, const FightUnderWay&)>;

    Opening(FightUnderWay underWay, std::function<bool(const std::string&)> isReadable, Done done)
        : m_underWay(std::move(underWay)),
          m_isReadable(std::move(isReadable)),
          m_done(std::move(done)) {}

    // A new fight passes here three times: number 0 leads to start(), the number to describe(),
    // and the description to the end. A record that already holds a report needs no description
    // and counts as open at once.
    void goOn(RZHttpAgent& agent) {
        if (!fight().description.empty() || !fight().report.empty()) {
            m_done(agent, FightOpening::Open, m_underWay);
        } else if (fight().number == 0) {
            start(agent);
        } else {
            describe(agent);
        }
    }

private:
    ArenaFightRecord& fight() { return m_underWay.fight; }

    // The server has one open fight of a kind, so asking again opens no second one.
    void start(RZHttpAgent& agent) {
        // Kept before the server is asked. If the game is killed before the reply is stored, the
        // record still has number 0 and the start is asked for again.
        m_underWay.keep();
        const auto read = [self = shared_from_this()](const JsonTree& reply) {
            return self->takeStart(ServerObject(reply));
        };
        callServerMarking<UserCharacterModel>(
            agent,
            request("start",
                    m_underWay.match ? getStartBody(*m_underWay.match) : getStartBody(fight())),
            read, next());
    }

    // Takes over the number first, then what the start changed for the player, and keeps the
    // record last. From then on a restart goes straight to describe().
    ASYNC_RESULT takeStart(const ServerObject& reply) {
        const int64_t number = reply.integer(kNumber);
        if (number <= 0) {
            // Asking again would bring the same, so the record goes. That of a match stays.
            m_isRefused = !m_underWay.match;
            return m_isRefused ? ASYNC_RESULT_UNEXPECTED : ASYNC_RESULT_FAILURE;
        }
        fight().number = number;
        if (m_underWay.match) {
            m_underWay.match->matchId = reply.integer(kMatchNumber);
            // Lets GrandParty::fetch() name this match to the server should the kept record be
            // lost.
            UserConditionModel::updateZurovezEraroGpLostMatchId(m_underWay.match->matchId);
        } else if (fight().deck >= 0) {
            const bool isEvent = fight().getType() == FightType::Event;
            ArenaDecks::getInstance().takeActive(
                isEvent ? ArenaKind::AssaultRumble : ArenaKind::Attack, fight().deck);
        }
        // Both this and the characters are optional in the reply. What is there is saved before
        // the record moves on, since the start isn't asked for again once the number is kept.
        if (const yajl_val user = reply.member("current_user"); YAJL_IS_OBJECT(user)) {
            UserDataManager::getInstance().saveUserJSON(user);
        }
        for (const yajl_val character : reply.items("user_characters")) {
            CharacterDataManager::addNewHoldCharacter(character);
        }
        m_underWay.keep();
        return ASYNC_RESULT_SUCCESS;
    }

    void describe(RZHttpAgent& agent) {
        std::vector<rizud::alt_json::JsonMember> members{{kNumber, fight().number}};
        if (m_underWay.match) {
            members.emplace_back(kMatchNumber, m_underWay.match->matchId);
        }
        const auto read = [self = shared_from_this()](const JsonTree& reply) {
            const std::string description = rizud::alt_json::jsonText(reply);
            // The text is tried before it is kept. A description in the record would make the next
            // goOn() report the fight as open.
            self->m_isUnreadable = !self->m_isReadable(description);
            if (!self->m_isUnreadable) {
                self->fight().description = description;
                self->m_underWay.keep();
            }
            // Success even for a text that can't be read, as end() looks at m_isUnreadable before
            // the result.
            return ASYNC_RESULT_SUCCESS;
        };
        callServer(agent, request("execute", rizud::alt_json::jsonObject(members)),
                   ReplyReader(read), next());
    }

    // Both steps share this judge, which notes a refusal for end() and leaves the result of the
    // call to judgeNews().
    ServerCall request(const char* step, const std::string& body) {
        ServerCall call = repeatedForFight(fight().getType(), step, body);
        call.judge = [self = shared_from_this()](const RZHttpError& error) {
            self->m_isRefused = isFightRefused(self->fight().getType(), error);
            return judgeNews(error);
        };
        return call;
    }

    AsyncCallback next() {
        return [self = shared_from_this()](RZHttpAgent& agent, ASYNC_RESULT result) {
            self->end(agent, result);
        };
    }

    void end(RZHttpAgent& agent, ASYNC_RESULT result) {
        // Comes before the test for success: the call itself succeeded, and goOn() would find no
        // description and ask for it without end.
        if (m_isUnreadable) {
            // A match can go on with a version of the game that reads it.
            if (!m_underWay.match) {
                m_underWay.clear();
            }
            m_done(agent, FightOpening::Unreadable, m_underWay);
        } else if (result == ASYNC_RESULT_SUCCESS) {
            goOn(agent);
        } else {
            // Only a refusal clears the record. After news or a lost line it stays, and a later
            // openFight() goes on from the same step.
            if (m_isRefused) {
                m_underWay.clear();
            }
            m_done(agent,
                   m_isRefused                             ? FightOpening::Refused
                   : result == ASYNC_RESULT_IMPORTANT_NEWS ? FightOpening::NewsFirst
                                                           : FightOpening::Unreachable,
                   m_underWay);
        }
    }

    FightUnderWay m_underWay;
    const std::function<bool(const std::string&)> m_isReadable;
    const Done m_done;
    bool m_isRefused = false;
    bool m_isUnreadable = false;
};

}  // namespace

FightUnderWay FightUnderWay::of(const GrandPartyMatch& match) {
    FightUnderWay underWay{.fight = match.openFight, .match = match};
    // A match with no open fight has type 0 in its record. The type picks the kind of request, and
    // once kept it makes hasOpenFight() true.
    underWay.fight.type = static_cast<int>(FightType::GrandParty);
    return underWay;
}

void FightUnderWay::keep() const {
    if (match) {
        // The fight is the current one here, while the match still carries the copy from when it
        // was loaded. So it is put into a copy of the match before writing.
        GrandPartyMatch together = *match;
        together.openFight = fight;
        together.keep();
    } else {
        fight.keep();
    }
}

void FightUnderWay::clear() const {
    // A match is cleared without its stored number, which forget() would drop too.
    match ? GrandPartyMatch::clear() : ArenaFightRecord::clear();
}

void openFight(const FightUnderWay& underWay, std::function<bool(const std::string&)> isReadable,
               RZHttpAgent& agent, Opening::Done done) {
    std::make_shared<Opening>(underWay, std::move(isReadable), inOneBracket(agent, std::move(done)))
        ->goOn(agent);
}
