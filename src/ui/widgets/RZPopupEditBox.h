#pragma once

#include "engine/controls/EditBox.h"

// A text box in a popup or over a list, in the game's font and black. Whoever opens a menu over it
// posts kClose, and its keyboard goes.
class RZPopupEditBox : public engine::EditBox {
public:
    static constexpr const char* kClose = "edit_box_close";

    // As wide as its picture. The alignment is the text's: 0 left, 1 centre, 2 right.
    static RZPopupEditBox* create(int alignment = 0,
                                  const std::string& fileName = "common_text_box.png",
                                  float height = 30);
    static RZPopupEditBox* create(const std::string& fileName) { return create(0, fileName); }

    ~RZPopupEditBox() override;
    virtual bool init(int alignment, const std::string& fileName, float height);
    using EditBox::init;

    // Tells the phone where the box stands; for when it has been placed.
    void updateEditBoxPosition();

private:
    void closeEditBox(engine::Object*) { termEditing(); }
};

// One that takes several lines.
class RZPopupTextViewEditBox : public RZPopupEditBox {
public:
    static RZPopupTextViewEditBox* create(int alignment = 0,
                                          const std::string& fileName = "common_text_box.png",
                                          float height = 30);
    static RZPopupTextViewEditBox* create(const std::string& fileName) {
        return create(0, fileName);
    }

    bool init(int alignment, const std::string& fileName, float height) override;
    using RZPopupEditBox::init;
};
