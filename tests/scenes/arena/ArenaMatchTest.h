/*
 * Sets up a simulated server's player for arena fights and gives tests the steps to move through
 * the arena's screens. The constructor first writes 48 crews and the arena's counters into the
 * server's notes, then fetches decks and player data, so a test's body begins with both sides in
 * step. Later steps drive the phone until a scene or mark appears and return whether it did, so a
 * test has to check each result before it relies on the scene.
 */
#pragma once

#include "data/arena/ArenaPlayer.h"
#include "data/deck/ArenaDecks.h"
#include "tests/scenes/deck/CrewTest.h"
#include "text/common.h"

// Somebody who has crews for every kind of fight in the arena, and goes there.
class ArenaMatchTest : public CrewTest {
protected:
    ArenaMatchTest() {
        using sample::Json;
        Json crews = Json::object();
        // Each crew of a party has other members.
        std::vector<int64_t> ids;
        for (const auto& [id, character] : server.player()->characters()) {
            ids.push_back(id);
        }
        // Writes one crew under its position. It reads the ids by reference, so these have to be
        // collected first.
        const auto add = [&](int position, int type, size_t from) {
            Json members = Json::array();
            for (int place = 1; place <= 8; ++place) {
                // Three of eight places are filled; the others are sent as null rather than left
                // out.
                const bool isThere = place <= 3;
                members.push_back({{"position", place},
                                   {"user_character_id",
                                    isThere ? Json(ids[(from + place - 1) % ids.size()]) : Json()},
                                   {"character_type", place <= 5 ? 1 : 2}});
            }
            // Marks the first crew of each party: 17, 20, 23 and so on leave 2 when divided by 3.
            if (type == 3 && position % 3 == 2) {
                members[0]["leader"] = true;
            }
            crews[std::to_string(position)] = {{"position", position},
                                               {"deck_type", type},
                                               {"active", type != 3 && position % 8 == 1},
                                               {"user_pirates_deck_characters", members}};
        };
        for (int position = 1; position <= 48; ++position) {
            const int type = position < 9 ? 1 : position < 17 ? 2 : position < 41 ? 3 : 4;
            // The three crews of a party start at ids 0, 3 and 6: position 18 gives (18 - 17) % 3
            // * 3 = 3. With fewer than nine characters the ids wrap round and crews share members.
            add(position, type, type == 3 ? static_cast<size_t>((position - 17) % 3 * 3) : 0);
        }
        arena() = {{"tickets", 12}, {"points", 120}, {"ranking", 345}, {"wins", 4},
                   {"grade", 6},    {"used", 0},     {"day", 0},       {"crews", crews}};
        // Both answers count here, so the wait ends when the second has come, in whichever order.
        int fetched = 0;
        const auto done = [&](RZHttpAgent&, ASYNC_RESULT) { ++fetched; };
        ArenaDecks::getInstance().fetch(agent, done);
        ArenaPlayer::getInstance().fetch(agent, done);
        phone.runUntil([&] { return fetched == 2; }, 20);
    }

    // Gives a reference into the server's own notes: tests read its counts here and can also
    // change them before a request.
    sample::Json& arena() { return server.player()->notes["arena"]; }

    bool tapUntil(float x, float y, const std::function<bool()>& mark) {
        return repeatUntil(phone, mark, [&] { phone.tap(x, y); });
    }
    // The screen is built, and nothing is under way.
    template <class Scene>
    bool settlesAt() {
        const auto isThere = [] {
            const Scene* const scene = RZScene<Scene>::current();
            return scene && !scene->isBusy() && !scene->getBaseLayer()->getChildren().empty();
        };
        const bool isSettled = phone.runUntil(isThere, 30);
        // Runs on even after the scene is idle, so that a tap right afterwards meets a screen at
        // rest.
        phone.run(1.2);
        return isSettled;
    }
    template <class Scene>
    bool comesTo(double seconds = 30) {
        return phone.runUntil([] { return RZScene<Scene>::current() != nullptr; }, seconds);
    }
    // Past all that is told on the way.
    template <class Scene>
    bool goesOnTo() {
        const auto isThere = [] { return RZScene<Scene>::current() != nullptr; };
        // An OK button is pressed if one is shown; otherwise a tap near the edge moves on what has
        // no button.
        return repeatUntil(phone, isThere, [this] {
            if (!tapText(phone, rzresource::common::OK_STR)) {
                phone.tap(160, 30);
            }
        });
    }
};
