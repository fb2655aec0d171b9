#pragma once

#include <functional>
#include <string>

#include "engine/Layer.h"
#include "engine/controls/EditBox.h"

class RZMenuItemSprite;
class RZPopupEditBox;

// Where the player writes in the chat, or picks a stamp. It rises above the keyboard.
class ChatInput : public engine::Layer, private engine::EditBoxDelegate {
public:
    struct Events {
        std::function<void(const std::string& text)> text;
        std::function<void(int stamp)> stamp;
        // What stands above it moves along; the box itself grows with its text.
        std::function<void(float height, float boxGrowth)> raised;
    };

    // As much of it as is always seen.
    static constexpr float HEIGHT = 50;

    static ChatInput* create(Events events);
    bool init(Events events);
    using Layer::init;
    void onEnter() override;
    void onExit() override;

    // The keyboard, the stamps and the chosen one go.
    void closeAll();
    // Empties the box of a text that was posted, but not of one begun since.
    void clear(const std::string& text);
    // Rows that the text takes in the box.
    static int countRows(const std::string& text);

private:
    void editBoxEditingDidBegin(engine::EditBox* box) override;
    void editBoxTextChanged(engine::EditBox* box, const std::string& text) override;
    void editBoxEditingDidEnd(engine::EditBox* box) override;

    void addButtons();
    void refreshButtons();
    void post();
    void toggleStamps();
    void pick(int stamp);
    void closeStamps();
    void raise(float height);
    void fitBox();
    void keyboardMoved(float pixels);

    Events m_events;
    int m_picked = 0;
    bool m_isPosted = false;  // what he has written; a refused text has to be changed first
    float m_height = 0;       // it is raised by so much
    // Children.
    engine::Node* m_footer = nullptr;
    engine::Node* m_band = nullptr;  // while the footer lies low
    RZPopupEditBox* m_box = nullptr;
    RZMenuItemSprite* m_toStamps = nullptr;
    RZMenuItemSprite* m_toText = nullptr;
    RZMenuItemSprite* m_post = nullptr;
    engine::Node* m_stamps = nullptr;
    engine::Node* m_preview = nullptr;
};
