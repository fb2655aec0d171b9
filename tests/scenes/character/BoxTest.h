/*
 * Prepares the sample server and the phone for tests of screens that list characters. The
 * constructor adds the master rows and takes away the characters the player starts with; a test
 * then adds its own to the server and calls synchronise() before it opens a screen. What is added
 * later stays unknown to the phone until the next call. The destructor empties the account's
 * caches so that nothing reaches the next test.
 */
#pragma once

#include <ctime>

#include "data/character/CharacterBox.h"
#include "data/start/StartSync.h"
#include "db/master/MstCharacter.h"
#include "db/master/MstCharacterGroup.h"
#include "framework/core/TextFormat.h"
#include "sample/server/Player.h"
#include "tests/ui/frame/FrameTest.h"

// The screens that list the player's characters, as the server knows them.
class BoxTest : public FrameTest {
protected:
    // Of this group come stacks.
    static constexpr int kStacked = 900;

    enum class Kinds { Plain, OfTheTryOut };

    explicit BoxTest(Kinds kinds = Kinds::Plain) {
        kinds == Kinds::Plain ? addPlainKinds() : addSampleRows();
        const auto player = server.player();
        // Walks over a copy of the map, because takeCharacter() changes the one the player holds.
        for (const auto& [id, character] : std::map(player->characters())) {
            player->takeCharacter(id);
        }
        player->notes.erase("logbook");
    }
    ~BoxTest() override { AccountCache::emptyAll(); }

    static void addPlainKinds() {
        std::string kinds;
        // The values go round with the number. Kind 7 is "Anna7" with attribute 7 % 5 + 1 = 3 and
        // filter bit 4, and type 7 % 8 + 1 = 8 with filter bit 128. Kind 12 alone belongs to the
        // stackable group.
        for (int kind = 1; kind <= 12; ++kind) {
            const int attribute = kind % 5 + 1;
            kinds += formatText("%s(%d, %d, %d, '%s%d', %d, %d, %d, %d, 99, '', '')",
                                kind > 1 ? "," : "", kind, kind, kind == 12 ? kStacked : kind,
                                kind % 2 ? "Anna" : "Ben", kind, attribute, 1 << (attribute - 1),
                                kind % 8 + 1, 1 << kind % 8);
        }
        addRows<masterdb::MstCharacter>(
            "serverId, logbookId, groupId, name, attributeId, attributesForFilter, characterType, "
            "typesForFilter, maxLevel, childCharacterIds, versusChildCharacterIds",
            kinds);
        addRows<masterdb9::MstCharacterGroup>("serverId, name, stackable",
                                              formatText("(%d, 'Books', 1)", kStacked));
    }

    int64_t addCharacter(int kind, const std::string& values = "{}") {
        return server.player()->addCharacter(kind, sample::Json::parse(values));
    }
    void addCharacters(int count) {
        for (int i = 0; i < count; ++i) {
            // Uses the kinds 1 to 11, so no stackable one is among them. Number 12 is of kind 2
            // with level 13 and attack 4965; the multiplier scatters the attacks, so their order
            // differs from that of adding.
            addCharacter(i % 11 + 1, formatText(R"({"level":%d,"attack":%d,"price":50})",
                                                i % 99 + 1, i * 7919 % 10'007));
        }
    }
    // The phone learns of them as at a start.
    void synchronise() {
        EXPECT_EQ(runToEnd([this](const AsyncCallback& done) {
                      StartSync::syncUserData(agent, done, true);
                  }),
                  ASYNC_RESULT_SUCCESS);
        EXPECT_EQ(syncUserData(), ASYNC_RESULT_SUCCESS);
        CharacterBox::startLoading();
        EXPECT_TRUE(phone.runUntil([] { return CharacterBox::isLoaded(); }, 60));
        // Drops the requests made so far, so that a test sees only those of its own screens.
        server.takeRequests();
    }
};
