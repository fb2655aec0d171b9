/*
 * Copies the sample player's characters, ships and figures from the server into the phone's
 * tables, loads the characters and then the decks, and fills the first crew slot by slot. The
 * tests then change decks on the phone and compare them with what the server's player has. The
 * caches are emptied before loading and again at the end, so that no test goes on with an earlier
 * one's data.
 */
#pragma once

#include "data/character/CharacterBox.h"
#include "data/deck/DeckManager.h"
#include "db/models/AccountCache.h"
#include "db/models/user/ShownFlags.h"
#include "db/models/user/UserCharacterModel.h"
#include "db/models/user/UserShipModel.h"
#include "framework/json/JsonText.h"
#include "sample/server/Player.h"
#include "tests/ui/frame/FrameTest.h"

// A player whose phone and server agree about his characters and ships; his first crew has the
// first five.
class CrewTest : public FrameTest {
protected:
    CrewTest() {
        addSampleRows();
        for (const auto& [id, character] : server.player()->characters()) {
            UserCharacterModel::updateOrInsertFromJson(JsonTree(character.dump()));
        }
        for (const auto& ship : server.player()->ships) {
            UserShipModel::updateOrInsertFromJson(JsonTree(ship.dump()));
        }
        UserDataManager::getInstance().saveUserJSON(JsonTree(server.player()->figures.dump()));
        AccountCache::emptyAll();
        CharacterBox::startLoading();
        // Loading goes on while the phone runs, and the characters are needed for the crew below.
        phone.runUntil([] { return CharacterBox::isLoaded(); }, 20);
        decks.loadDecks();
        Deck crew = decks.getDeck(0);
        int slot = 0;
        for (const auto& character : CharacterBox::all()) {
            if (slot < crew.getSlotCount()) {
                crew.setCharacterData(slot++, character->createFullCharacterData());
            }
        }
        // Changes the phone's side only: the crew stays unsaved until a test has it sent.
        decks.setDeck(0, crew);
        ShownFlags::updateShowedDeckEditHelpFlag();
        ShownFlags::updateShowedDeckEditLogHelpFlag();
        ShownFlags::updateShowedSupportOKTutorial();
    }
    ~CrewTest() override {
        engine::Director::instance().reset();
        AccountCache::emptyAll();
    }

    static uint64_t idAt(const Deck& crew, int slot) {
        const DeckCharacter& member = crew.getCharacterData(slot);
        return member ? member->userCharacterId : 0;
    }

    DeckManager& decks = DeckManager::getInstance();
};
