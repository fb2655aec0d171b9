/*
 * Sends the three requests of a raid's boxes: reading their state, drawing from the current box
 * and going on to the next one. Drawing and resetting run through confirmAndExecute with one path
 * to confirm and one to execute. What a draw brings is credited to the player while the reply is
 * read, so it is already his when the callback gets the Draw. The results lie in shared pointers,
 * because the reader that fills them and the callback that passes them on both run after the
 * function has returned.
 */
#include "scenes/raid/BoxRequests.h"

#include "data/character/CharacterDataFactory.h"
#include "data/errand/BonusParser.h"
#include "data/user/ConfirmAndExecute.h"
#include "data/user/Goods.h"
#include "framework/json/JsonText.h"
#include "framework/json/ValueMediator.h"

using rizud::alt_json::jsonObject;
using Content = BoxState::Content;

namespace {

// For the id 7 and "/confirm" this gives "/vincla_gachas/7/confirm"; without an end it is the path
// that fetch reads.
std::string pathOf(const MstVinclaGashaModel& gacha, const char* end = "") {
    return "/vincla_gachas/" + std::to_string(gacha.serverId) + end;
}

bool isPlusPoints(const ServerObject& character) {
    const auto data = CharacterDataFactory::createLiteCharacterDataFromMasterData(
        static_cast<int>(character.integer("character_id", -1)));
    // A character that the master data do not know counts as an ordinary one.
    return data && data->isCottonCandy();
}

// The character is credited in any case; the rest only decides what the show tells about it. Plus
// points are never listed as new, even if featured. The list keeps the bonus's "id", not its
// "character_id".
void creditCharacter(const Content& content, yajl_val bonus, BoxRequests::Draw& draw) {
    const ServerObject character(bonus);
    BonusParser::creditCharacter(bonus);
    if (isPlusPoints(character)) {
        draw.hasPlusPoints = true;
    } else if (content.featured && character.flag("new_character")) {
        draw.newCharacters.push_back(static_cast<uint64_t>(character.integer("id")));
    }
}

void credit(const Content& content, yajl_val bonus, bool areFiguresTold, BoxRequests::Draw& draw) {
    const int type = content.getContentType();
    if (type == REWARD_CONTENT_CHARACTER) {
        creditCharacter(content, bonus, draw);
        return;
    }
    // Added up over the whole draw: two prizes of 100 coins make 200. The unary plus turns the
    // field into a plain number, so that both branches of the choice are numbers.
    draw.gains.jewels += type == REWARD_CONTENT_JEWEL ? +content.quantity : 0;
    draw.gains.coins += type == REWARD_CONTENT_MONEY ? +content.quantity : 0;
    Goods::add(content.contentType, content.contentId, content.quantity, areFiguresTold);
}

void take(const BoxState& state, const ServerObject& reply, BoxRequests::Draw& draw) {
    const auto ids = reply.items("content_ids");
    const auto bonuses = reply.items("bonuses");
    for (size_t i = 0; i < ids.size(); ++i) {
        const int64_t id = rizud::alt_json::ValueMediator::asInteger(ids[i], 0);
        // Noted before the search, so that ids also counts what is missing from the contents;
        // prizes may therefore be shorter.
        draw.ids.push_back(id);
        const auto content = std::ranges::find(
            state.contents, id, [](const Content& one) { return int64_t{one.serverId.value()}; });
        // The bonuses belong to the ids by position, and their list may be the shorter one.
        const yajl_val bonus = i < bonuses.size() ? bonuses[i] : nullptr;
        if (content != state.contents.end()) {
            credit(*content, bonus, reply.has("current_user"), draw);
            draw.prizes.push_back(*content);
        } else if (ServerObject(bonus).integer("character_id") > 0) {
            BonusParser::creditCharacter(bonus);
        }
    }
}

}  // namespace

void BoxRequests::fetch(const MstVinclaGashaModel& gacha, RZHttpAgent& agent, StateCallback done) {
    const auto state = std::make_shared<BoxState>();
    callServer(
        agent, {.path = pathOf(gacha)},
        [state, gacha](const JsonTree& reply) {
            *state = readBoxState(gacha, ServerObject(reply));
        },
        [state, done = std::move(done)](RZHttpAgent& same, ASYNC_RESULT result) {
            // If no reply was read, this is a BoxState as constructed, so the callback has to look
            // at the result first.
            done(same, result, *state);
        });
}

void BoxRequests::draw(const BoxState& state, int count, RZHttpAgent& agent, DrawCallback done) {
    const auto draw = std::make_shared<Draw>();
    // The state is copied into the reader, because its contents are needed to look up the ids when
    // the reply comes.
    confirmAndExecute(
        agent,
        {.confirm = {.path = pathOf(state.gacha, "/confirm"),
                     .body =
                         jsonObject({{"total", count}, {"box_id", state.box->serverId.value()}}),
                     .judge = judgeNews},
         .execute = {.path = pathOf(state.gacha, "/execute"), .judge = judgeNews},
         .members = {{"total", count}},
         .needed = "content_ids",
         .read = [state, draw](const JsonTree& reply) { take(state, ServerObject(reply), *draw); },
         .bringsCharacters = true},
        [draw, done = std::move(done)](RZHttpAgent& same, ASYNC_RESULT result) {
            done(same, result, *draw);
        });
}

// Nothing of the reply is read here, and the given state still describes the old box afterwards.
void BoxRequests::reset(const BoxState& state, RZHttpAgent& agent, AsyncCallback done) {
    confirmAndExecute(agent,
                      {.confirm = {.path = pathOf(state.gacha, "/reset_confirm"),
                                   .body = jsonObject({{"box_id", state.box->serverId.value()}}),
                                   .judge = judgeNews},
                       .execute = {.path = pathOf(state.gacha, "/reset"), .judge = judgeNews}},
                      std::move(done));
}
