/*
 * Declares the screen for selling characters, in which the box, the sums and the request to the
 * server share one selection.
 */
#pragma once

#include "data/character/CharacterSelection.h"
#include "ui/character/CharacterBoxLayer.h"
#include "ui/scene/RZNormalScene.h"

class RZLabelTTF;
class RZTextArea;

// Where the player sells characters, up to forty entries at once.
class CharacterSaleScene : public RZNormalScene {
public:
    void initAppearance() override;
    void callbackFromPopScene() override;
    void backButtonPressed() override;

private:
    using Record = CharacterListing::Record;

    void showList();
    void addFrame();
    void showSums();

    void choose(const Record& character);
    // Call after a change to m_selection that leaves the list itself as it is.
    void changed();

    void askForSale();
    void sell();
    void sold(ASYNC_RESULT result);

    void explainStacks();
    void explainPlus();

    CharacterSelection m_selection{40};
    // Children.
    CharacterBoxLayer* m_box = nullptr;
    // Null until showList() has run, as are the labels below.
    engine::Node* m_frame = nullptr;
    RZLabelTTF* m_value = nullptr;
    RZLabelTTF* m_count = nullptr;
    RZTextArea* m_held = nullptr;
};
