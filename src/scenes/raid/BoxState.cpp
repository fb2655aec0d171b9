/*
 * Turns the master data of a raid's gacha and the server's reply into a BoxState, and works out
 * from it what can be drawn and what remains. readBoxState has to run first, since the other
 * functions only read what it filled in. The draw limit, the buttons and the judgement of the rest
 * all go back to countLeft, which sets the amounts in the current box against the pieces already
 * drawn.
 */
#include "scenes/raid/BoxState.h"

#include <algorithm>
#include <numeric>

#include "framework/json/ValueMediator.h"

int BoxState::countAll() const {
    return std::accumulate(
        contents.begin(), contents.end(), 0,
        [](int sum, const Content& content) { return sum + content.maxAmount.value(); });
}

int BoxState::countLeft(const Content& content) const {
    const auto pieces = drawn.find(content.serverId);
    // Stays at zero when more pieces are recorded as drawn than the content holds.
    return std::max(content.maxAmount - (pieces == drawn.end() ? 0 : pieces->second), 0);
}

int BoxState::countLeft() const {
    return std::accumulate(
        contents.begin(), contents.end(), 0,
        [this](int sum, const Content& content) { return sum + countLeft(content); });
}

bool BoxState::isLastBox() const {
    return box && !boxes.empty() && box->serverId == boxes.back().serverId;
}

BoxState readBoxState(const MstVinclaGashaModel& gacha, const ServerObject& reply) {
    BoxState state{.gacha = gacha,
                   .boxes = BoxState::Box::getModelsFromGashaId(gacha.serverId),
                   .tickets = reply.integer("ticket_count")};
    const ServerObject own = reply.object("user_vincla_gacha");
    const int64_t boxId = own.integer("current_vincla_gacha_box_id");
    const auto box = std::ranges::find_if(state.boxes, [boxId](const BoxState::Box& one) {
        // With an id of 0 the box of sequence 1 is taken.
        return boxId == 0 ? one.sequence == 1 : one.serverId == boxId;
    });
    if (box != state.boxes.end()) {
        state.box = *box;
        state.contents = BoxState::Content::getContentsFromBoxId(box->serverId, true);
    }
    const JsonTree drawn(own.text("discharged_vincla_gacha_contents_json"));
    for (const yajl_val id : arrayItems(drawn)) {
        // An id stands in the list once per piece: 7, 7, 9 counts two of 7 and one of 9.
        ++state.drawn[rizud::alt_json::ValueMediator::asInteger(id, 0)];
    }
    return state;
}

int countDraws(const BoxState& state, int price, int limit) {
    if (price <= 0 || !state.box) {
        return 0;
    }
    // 57 tickets at a price of 5, with 30 pieces left and a limit of 100, give 11.
    return static_cast<int>(
        std::min<int64_t>({std::max<int64_t>(state.tickets, 0) / price, state.countLeft(), limit}));
}

std::vector<DrawButton> listDrawButtons(const BoxState& state) {
    constexpr int kSome = 10;
    constexpr int kMany = 100;
    const int price = state.gacha.requiredTicketCount;
    const int count = countDraws(state, price, kMany);
    // With 11 possible the counts are 1, 10 and 11; with 7 they are 1, 7 and a 100 that is off.
    const int some = count > 1 ? std::min(count, kSome) : kSome;
    const int many = count > kSome ? count : kMany;
    return {{1, price, count > 0},
            {some, some * price, count > 1},
            {many, many * price, count > kSome}};
}

BoxRest judgeRest(const BoxState& state) {
    if (!state.box) {
        return BoxRest::Featured;
    }
    // Has to precede the featured test, which would take an emptied box for WithoutFeatured or
    // Plain.
    if (state.countLeft() == 0) {
        return BoxRest::Nothing;
    }
    const auto isFeatured = [](const BoxState::Content& content) {
        return content.featured.value();
    };
    if (std::ranges::any_of(state.contents, [&](const BoxState::Content& content) {
            return isFeatured(content) && state.countLeft(content) > 0;
        })) {
        return BoxRest::Featured;
    }
    return std::ranges::any_of(state.contents, isFeatured) ? BoxRest::WithoutFeatured
                                                           : BoxRest::Plain;
}
