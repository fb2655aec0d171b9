/*
 * Carries a power-up through its calls to the server: reinforceStart fetches a transaction id, an
 * execute call spends the materials or plus points and fills the result, and reinforceFinish sends
 * the choices that follow. One shared context goes through these steps and holds the id, the
 * status and the result. Except for automatic power-ups, the id is also recorded in kBackup. After
 * an interruption restoreContext makes a bare context from that record, and reinforceRecovery
 * fills it from the server and keeps it in restored().
 */
#include "data/growth/ReinforceManager.h"

#include "data/InterruptedWork.h"
#include "data/character/CharacterDataFactory.h"
#include "data/character/CharacterDataManager.h"
#include "data/character/HighestForm.h"
#include "data/deck/DeckCharacters.h"
#include "data/errand/GiftCall.h"
#include "data/errand/Gifts.h"
#include "data/user/RZAdTrackingCountManager.h"
#include "data/user/UserCurrencies.h"
#include "data/user/UserDataManager.h"
#include "db/models/user/UserCharacterModel.h"
#include "framework/json/JsonText.h"
#include "framework/json/ServerObject.h"
#include "framework/json/ValueMediator.h"
#include "net/http/MarkedCall.h"

using namespace rizud::alt_json;

namespace {

// The most plus that one team skill can have, however many sources add to it.
constexpr int kMostTeamSkillPlus = 5;
constexpr int kBadRequest = 400;
constexpr int kNotFound = 404;

// The materials are spent, whatever the version that chooses the skills.
constexpr InterruptedWork<int64_t> kBackup(RecoverModel::CHARACTER_REINFORCE,
                                           InterruptedWork<int64_t>::Lifetime::AnyVersion);

// Null until reinforceRecovery has found a power-up that can be resumed, and again after
// clearBackup.
ReinforceManager::Context& restored() {
    static ReinforceManager::Context context;
    return context;
}

// ---- requests ----

std::string executeBody(const ReinforceContext& context) {
    std::vector<JsonMember> members;
    // The id is left out, not sent as -1, when no transaction was started.
    if (context.transactionId != ReinforceContext::NO_TRANSACTION) {
        members.emplace_back("transaction_id", context.transactionId);
    }
    members.emplace_back("master_user_character_id",
                         context.selection.getBaseCharacter()->userCharacterId);
    // Plus points need no materials, so the body ends here, without their ids or skill levels.
    if (context.kind == REINFORCE_STATUS) {
        members.push_back(
            JsonMember::json("plus_points", jsonObject({{"attack", context.statusUp.attack},
                                                        {"stamina", context.statusUp.stamina},
                                                        {"healing", context.statusUp.healing}})));
        return jsonObject(members);
    }
    members.push_back(
        JsonMember::json("slave_user_character_ids", writeIds(context.selection.getMaterialIds())));
    // An automatic power-up never sends levels, even if the context holds some.
    if (context.kind != REINFORCE_AUTOMATIC && !context.potentialSkillLevels.empty()) {
        std::vector<std::string> levels;
        for (const auto& skill : context.potentialSkillLevels) {
            // The skill's id is not sent, so the number of the slot alone says which skill is
            // meant; setPotentialSkillLV works it out.
            levels.push_back(jsonObject({{"number", skill.number}, {"level", skill.level}}));
        }
        members.push_back(JsonMember::json("potential_skill_levels", jsonArray(levels)));
    }
    return jsonObject(members);
}

std::string finishBody(const ReinforceContext& context) {
    std::vector<JsonMember> members{{"transaction_id", context.transactionId}};
    // For an automatic power-up the transaction id is all that is sent, and choices in the context
    // are ignored.
    if (context.kind != REINFORCE_AUTOMATIC) {
        std::vector<JsonMember> skills;
        for (const TeamSkill& skill : context.chosenTeamSkills) {
            // The keys count from 1 in the order of the choice: skills 31 and 8 become {"1": 31,
            // "2": 8}.
            skills.emplace_back(std::to_string(skills.size() + 1).c_str(), skill.id);
        }
        const auto& points = context.dividedZurovezEraroPoints;
        members.push_back(JsonMember::json("option_skills", jsonObject(skills)));
        members.push_back(JsonMember::json("zurovez_eraro_points",
                                           jsonObject({
                                               {"pirates_active_skill", points.activeSkill},
                                               {"pirates_passive_skill", points.passiveSkill},
                                               {"pirates_gp_ability", points.gpAbility},
                                           })));
    }
    return jsonObject(members);
}

// ---- replies ----

// One entry for each skill, with all that its sources add.
std::vector<TeamSkill> readTeamSkills(const ServerObject& reply) {
    // A new id starts at 0, and the map puts the skills in order of their ids.
    std::map<int, int> values;
    for (const yajl_val entry : reply.items("available_option_skill_values")) {
        const ServerObject skill(entry);
        int& plus = values[static_cast<int>(skill.integer("option_skill_id"))];
        // Capped after each entry: plus 3 and plus 4 for the same skill give 5, not 7. The sum is
        // made in 64 bits, and is small again before the cast.
        plus = static_cast<int>(
            std::min<int64_t>(plus + skill.integer("option_skill_plus"), kMostTeamSkillPlus));
    }
    std::vector<TeamSkill> skills;
    for (const auto& [id, plus] : values) {
        skills.push_back({id, plus});
    }
    return skills;
}

// The first and the last of a list, which shows each step between.
std::vector<ReinforceResult::Character> readBeforeAndAfter(std::span<const yajl_val> characters) {
    // Holds two characters at most. A list of one gives a single entry, and a character that can't
    // be built is skipped, so callers must not count on two.
    std::vector<ReinforceResult::Character> read;
    const auto add = [&read](yajl_val character) {
        if (auto one = CharacterDataFactory::createCharacterDataFromJson(character)) {
            read.push_back(std::move(one));
        }
    };
    if (!characters.empty()) {
        add(characters.front());
    }
    if (characters.size() > 1) {
        add(characters.back());
    }
    return read;
}

int readPoints(const ServerObject& object) {
    // A negative number becomes 0, so that it can't look like points to divide.
    return static_cast<int>(std::max<int64_t>(object.integer("dividable_zurovez_eraro_point"), 0));
}

ReinforceResult readResult(const ServerObject& reply, const ReinforceContext& context) {
    const ServerObject used = reply.object("used_plus_points");
    ReinforceResult result{
        .magnification =
            static_cast<float>(ValueMediator::asDouble(reply.member("success_rank"), 0)),
        .characters = readBeforeAndAfter(reply.items("user_character")),
        .bonusCharacters = readBeforeAndAfter(reply.items("user_character_group_bonus")),
        .teamSkills = readTeamSkills(reply),
        .needsTeamSkillChoice = reply.flag("need_option_skill_choice"),
        .dividableZurovezEraroPoint = readPoints(reply.object("zurovez_eraro")),
        .usedPlus = {static_cast<int>(used.integer("stamina")),
                     static_cast<int>(used.integer("attack")),
                     static_cast<int>(used.integer("healing"))}};
    // Without this part plusCharacter stays null, and getResultStatus falls back on the last of
    // bonusCharacters, then of characters.
    if (const yajl_val character = reply.object("plus").member("user_character")) {
        result.plusCharacter = CharacterDataFactory::createCharacterDataFromJson(character);
    }
    if (result.characters.empty()) {
        // The stored one stands in; the screen needs something to show.
        const auto& base = context.selection.getBaseCharacter();
        // The list must not stay empty, because getResultStatus takes its last entry. takeResult
        // has applied the reply by now, so the stored character can already have his new values;
        // the chosen one serves if he can't be built.
        auto stored = CharacterDataFactory::createHoldCharacter(base->userCharacterId);
        result.characters.push_back(stored ? std::move(stored) : base);
    }
    return result;
}

void takeResult(ReinforceContext& context, const JsonTree& reply) {
    const ServerObject json(reply);
    context.chosenTeamSkills = context.selection.getBaseCharacter()->optionSkills;
    // Removes the materials and stores the new base before the result is read, since readResult
    // may need to fetch the stored character.
    CharacterDataManager::apply({.spent = context.selection.getMaterialIds(),
                                 .characters = {json.member("master_user_character")}});
    context.result = readResult(json, context);
    context.bonuses = takeGifts(reply);

    const ServerObject luck = json.object("luck_count");
    context.luckBefore = static_cast<int>(luck.integer("before"));
    context.luckAfter = static_cast<int>(luck.integer("after"));
    RZAdTrackingCountManager::addCountAndCheckAchievement(AD_TRACKING_REINFORCE, 1);
    const PlusValues& used = context.result.usedPlus;
    if (used.total() > 0) {
        // Negative amounts take the used points out of the stock. This call wants attack first,
        // while PlusValues is filled with stamina first.
        UserCurrencies::addStockPlusPoint(-used.attack, -used.stamina, -used.healing);
    }
}

// Common to the normal and the tutorial power-up, which differ in path and in what a 404 does
// (whenGone). The lambdas hold the context, so it lives until the call has ended even if the
// screen lets go of it.
void execute(const ReinforceManager::Context& context, const char* path,
             HTTPERROR_HANDLING_TYPE whenGone, RZHttpAgent& agent, AsyncCallback done) {
    // Tells the last callback whether the server refused: judge sets it at each error, so after
    // several tries the last error counts. It stays false if no error was ever judged.
    const auto isRefused = std::make_shared<bool>(false);
    // Without a transaction id a second try could not be told from a new power-up and might spend
    // everything twice, so such a call is sent once.
    const ServerCall call{.path = path,
                          .body = executeBody(*context),
                          .isOnce = context->transactionId == ReinforceContext::NO_TRANSACTION,
                          .statusHandling = {{kNotFound, whenGone}},
                          .checksWebStoreSession = true,
                          .offersRetry = true,
                          .judge = [isRefused](const RZHttpError& error) {
                              *isRefused = error.isRefusal();
                              // A 404 gets a result of its own, which the last callback passes on
                              // unchanged.
                              return error.getStatusCode() == kNotFound
                                         ? ASYNC_RESULT_DATABASE_BROKEN
                                         : ASYNC_RESULT_FAILURE;
                          }};
    const auto read = [context](const JsonTree& reply) {
        takeResult(*context, reply);
        return ASYNC_RESULT_SUCCESS;
    };
    // Who gives up because a full disk can't take the reply has powered up all the same.
    const auto end = [isRefused, done = std::move(done)](RZHttpAgent& same, ASYNC_RESULT result) {
        // A refusal stays ASYNC_RESULT_FAILURE, as nothing was spent. A failure without refusal
        // leaves it open whether the server did the work, so it becomes ASYNC_RESULT_UNEXPECTED,
        // and the caller must not treat the materials as still there.
        done(same,
             result == ASYNC_RESULT_FAILURE && !*isRefused ? ASYNC_RESULT_UNEXPECTED : result);
    };
    // An errand may give a ship or somebody new.
    callServerForGifts(agent, call, read, end);
}

}  // namespace

// Replaces earlier levels. If the skills have the ids 7, 9 and 4, then {4: 3, 7: 1} leaves one
// entry with number 3, id 4 and level 3. An id that is not among the skills gets number 0. Needs a
// chosen base character.
void ReinforceContext::setPotentialSkillLV(const std::map<int, int>& levels) {
    // The slots are counted in the final form where there is one, and in the base character
    // otherwise.
    const auto& finalForm = selection.getFinalForm();
    const auto& skills = (finalForm ? finalForm : selection.getBaseCharacter())->potentialSkills;
    potentialSkillLevels.clear();
    for (const auto& [id, level] : levels) {
        if (level > 1) {
            const auto slot = std::ranges::find(skills, id, &PotentialSkill::id);
            const auto number = slot == skills.end() ? 0 : slot - skills.begin() + 1;
            potentialSkillLevels.push_back({static_cast<int>(number), id, level});
        }
    }
}

// Prepares the next power-up of the same character. Kind and origin are kept; materials,
// transaction, result and choices start empty. He is built anew from the stored data, so the last
// power-up shows in him, and null comes back if he can't be built.
ReinforceManager::Context ReinforceManager::reCreateContext(const ReinforceContext& old) {
    const uint64_t id = old.selection.getBaseCharacter()->userCharacterId;
    std::shared_ptr<const CharacterDataDetail> base = CharacterDataFactory::createHoldCharacter(id);
    if (!base) {
        return nullptr;
    }
    auto context = std::make_shared<ReinforceContext>();
    context->kind = old.kind;
    context->origin = old.origin;
    // Read ahead of the call below, which moves base away: the order in which its arguments are
    // evaluated is not fixed.
    const int kind = base->characterId;
    context->selection.addBaseCharacter(std::move(base), createCharacterFinalReinforce(kind));
    return context;
}

void ReinforceManager::reinforceStart(const Context& context, RZHttpAgent& agent,
                                      AsyncCallback done) {
    const bool isAutomatic = context->kind == REINFORCE_AUTOMATIC;
    // Nothing is spent yet at this step, so unlike execute it is not limited to one try.
    const ServerCall call{.path = "/compositions/start.json",
                          .body = isAutomatic ? jsonObject({{"category", 1}}) : "",
                          .checksWebStoreSession = true,
                          .offersRetry = true,
                          .judge = judgeNews};
    const auto read = [context, isAutomatic](const JsonTree& reply) {
        const int64_t id =
            ServerObject(reply).integer("transaction_id", ReinforceContext::NO_TRANSACTION);
        // Without an id there is nothing to execute or finish; the context stays in CHOOSING.
        if (id == ReinforceContext::NO_TRANSACTION) {
            return ASYNC_RESULT_FAILURE;
        }
        context->transactionId = id;
        context->status = ReinforceContext::STARTED;
        // The record must be in place before the materials are spent, otherwise an interruption
        // would lose the choices. So the start fails when it can't be kept, though the context has
        // its id and status by then. An automatic power-up keeps none.
        return isAutomatic || kBackup.keepForPayment(id) ? ASYNC_RESULT_SUCCESS
                                                         : ASYNC_RESULT_FAILURE;
    };
    callServer(agent, call, ReplyReader(read), std::move(done));
}

// Doesn't look at the status: if reinforceStart has not run, the body merely lacks the id and the
// call is made once.
void ReinforceManager::reinforceExecute(const Context& context, RZHttpAgent& agent,
                                        AsyncCallback done) {
    execute(context,
            context->kind == REINFORCE_STATUS ? "/compositions/plus_point_execute"
                                              : "/compositions/execute_with_transaction.json",
            HTTPERROR_HANDLING_TERMINATE, agent, std::move(done));
}

void ReinforceManager::reinforceExecuteForTutorial(const Context& context, RZHttpAgent& agent,
                                                   AsyncCallback done) {
    // Here a 404 goes to the callback and reaches the caller as ASYNC_RESULT_DATABASE_BROKEN,
    // instead of terminating.
    execute(context, "/tutorial_compositions/execute.json", HTTPERROR_HANDLING_CALLBACK, agent,
            std::move(done));
}

void ReinforceManager::reinforceFinish(const Context& context, RZHttpAgent& agent,
                                       AsyncCallback done) {
    // With 400 and 404 the player gets a notice and can go on; other errors lead to the title.
    const ServerCall call{
        .path = "/compositions/finish",
        .body = finishBody(*context),
        .errorHandling = HTTPERROR_HANDLING_GO_TITLE,
        .statusHandling = {{kBadRequest, HTTPERROR_HANDLING_NOTICE},
                           {kNotFound, HTTPERROR_HANDLING_NOTICE}},
        .offersRetry = true,
        .judge = [isAutomatic = context->kind == REINFORCE_AUTOMATIC](const RZHttpError& error) {
            const int status = error.getStatusCode();
            // An automatic power-up has no record; there may be that of another choice.
            if (!isAutomatic && (status == kBadRequest || status == kNotFound)) {
                // After these answers the transaction can't be finished any more, so its record
                // goes. With other errors it stays, and the choice can be made after the next
                // start.
                clearBackup();
            }
            return ASYNC_RESULT_FAILURE;
        }};
    const auto read = [context](const JsonTree& reply) {
        CharacterDataManager::apply(
            {.characters = {ServerObject(reply).member("master_user_character")}});
        // From here on isUndecided is false, even though the result still holds team skills or
        // points.
        context->status = ReinforceContext::FINISHED;
        return ASYNC_RESULT_SUCCESS;
    };
    callServerMarking<UserCharacterModel>(agent, call, read, std::move(done));
}

bool ReinforceManager::isExistBackupData() {
    return kBackup.exists();
}

// Record and restored context go together, so that no screen resumes a power-up whose record is
// gone. A context that somebody else still holds lives on.
void ReinforceManager::clearBackup() {
    kBackup.clear();
    restored() = nullptr;
}

const ReinforceManager::Context& ReinforceManager::getRestored() {
    // The reference is to the shared place itself, which clearBackup sets to null; copy it to keep
    // the context.
    return restored();
}

// Gives null without a record. Otherwise the context has just its id and isRestored: there is no
// base character before reinforceRecovery has succeeded, so the functions that read him must wait.
// The kind stays REINFORCE_LEVEL, with which finishBody sends the choices.
ReinforceManager::Context ReinforceManager::restoreContext() {
    const auto id = kBackup.load();
    if (!id) {
        return nullptr;
    }
    auto context = std::make_shared<ReinforceContext>();
    context->transactionId = *id;
    context->isRestored = true;
    return context;
}

void ReinforceManager::reinforceRecovery(const Context& context, RZHttpAgent& agent,
                                         SessionCallback done) {
    const ServerCall call{.path = "/composition_transactions/show",
                          .body = jsonObject({{"id", context->transactionId}})};
    // Carries the id from read to end, where 0 means that the reply named no character.
    const auto baseId = std::make_shared<uint64_t>(0);
    const auto read = [context, baseId](const JsonTree& reply) {
        if (!ServerObject(reply).has("composition_transaction")) {
            return ASYNC_RESULT_FAILURE;
        }
        const ServerObject transaction = ServerObject(reply).object("composition_transaction");
        *baseId = transaction.id("master_user_character_id");
        ReinforceSelectedCharacterData::Character base =
            CharacterDataFactory::createHoldCharacter(*baseId);
        // A character who can't be built doesn't fail the reading; the selection stays empty, and
        // end decides what that means.
        if (base) {
            context->selection.addBaseCharacter(base,
                                                createCharacterFinalReinforce(base->characterId));
            context->chosenTeamSkills = base->optionSkills;
            // A single entry, as the state before the power-up is not known here; first and last
            // are the same.
            context->result.characters = {base};
            context->result.teamSkills = readTeamSkills(transaction);
            context->result.needsTeamSkillChoice = transaction.flag("need_option_skill_choice");
            context->result.dividableZurovezEraroPoint = readPoints(transaction);
            // A finished_at that is absent or null means that the choices are still open. With a
            // time in it the status is FINISHED, and isUndecided asks for nothing more.
            const bool isOpen =
                !transaction.has("finished_at") || transaction.isNull("finished_at");
            context->status = isOpen ? ReinforceContext::STARTED : ReinforceContext::FINISHED;
        }
        return ASYNC_RESULT_SUCCESS;
    };
    const auto end = [context, baseId, done = std::move(done)](RZHttpAgent& same,
                                                               SessionState state) {
        // The server knows the transaction, but there is nobody to show. Without an id, or with a
        // character who is gone for good, it counts as Gone and the record is dropped below.
        if (state == SessionState::Exists && !context->selection.getBaseCharacter()) {
            // Who can't be built now may be there at the next start.
            state = *baseId == 0 || DeckCharacters::isGone(*baseId) ? SessionState::Gone
                                                                    : SessionState::Unknown;
        }
        if (state == SessionState::Gone) {
            clearBackup();
        } else if (state == SessionState::Exists) {
            // Only a context with a base character gets here. SessionState::Unknown touches
            // neither this nor the record, so a later start can try again.
            restored() = context;
        }
        done(same, state);
    };
    checkSession(agent, call, {kNotFound}, read, end);
}
