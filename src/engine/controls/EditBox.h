#pragma once

#include <string>

#include "engine/Color.h"
#include "engine/controls/ControlButton.h"
#include "engine/controls/InputDispatcher.h"
#include "engine/controls/TextDialog.h"

namespace engine {

class EditBox;
class TextLabel;

enum class InputMode { Any = 0, Number = 2, Phone = 3, Decimal = 5, SingleLine = 6 };
enum class InputFlag { Password = 0, Sensitive = 1, SentenceCapitals = 3, None = 4 };
enum class ReturnType { Default = 0, Done = 1 };

class EditBoxDelegate {
public:
    virtual ~EditBoxDelegate() = default;

    virtual void editBoxEditingDidBegin(EditBox* box) {}
    virtual void editBoxEditingDidEnd(EditBox* box) {}
    virtual void editBoxTextChanged(EditBox* box, const std::string& text) {}
    virtual void editBoxReturn(EditBox* box) {}
    virtual void keyboardWillShow(const KeyboardInfo& info) {}
    virtual void keyboardDidShow(const KeyboardInfo& info) {}
    virtual void keyboardWillHide(const KeyboardInfo& info) {}
    virtual void keyboardDidHide(const KeyboardInfo& info) {}
};

// Shows a text, or a placeholder, and opens the phone's text dialog when it is tapped.
class EditBox : public ControlButton, public InputDelegate {
public:
    // The alignment is the text's: 0 left, 1 centre, 2 right.
    static EditBox* create(const Size& size, NineSlice* normal, NineSlice* pressed = nullptr,
                           NineSlice* disabled = nullptr, int alignment = 0);

    virtual bool initWithSizeAndBackgroundSprite(const Size& size, NineSlice* background,
                                                 int alignment = 0);

    // The delegate isn't kept alive.
    void setDelegate(EditBoxDelegate* delegate) { m_delegate = delegate; }
    EditBoxDelegate* getDelegate() const { return m_delegate; }

    const std::string& getText() const { return m_settings.text; }
    void setText(const std::string& text);
    const std::string& getPlaceHolder() const { return m_settings.title; }
    void setPlaceHolder(const std::string& text);
    void setFont(const std::string& face, float size);
    void setPlaceholderFont(const std::string& face, float size);
    void setFontColor(const Color3& color);
    void setPlaceholderFontColor(const Color3& color);

    void setInputMode(InputMode mode) { m_settings.inputMode = static_cast<int>(mode); }
    void setInputFlag(InputFlag flag);
    void setReturnType(ReturnType type) { m_settings.returnType = static_cast<int>(type); }
    // In characters; 0 until it is set, which is no limit.
    int getMaxLength() const { return m_settings.maxLength < 0 ? 0 : m_settings.maxLength; }
    void setMaxLength(int length) { m_settings.maxLength = length; }
    void setAlignment(int alignment) { m_settings.alignment = alignment; }

    // Where the dialog appears: a rectangle in points whose origin is where the box's anchor lies.
    void setEditDialogRect(const Rect& rect);
    void setEditDialogFontColor(const Color3& color);
    void setEditDialogFontBackgroundColor(const Color3& color);
    void setEditDialogGrayout(bool isGrayedOut) { m_settings.isGreyedOut = isGrayedOut; }
    // Does nothing: this phone's keyboards have no such button.
    void setMicButton(int value) {}

    // Opens the dialog as a tap does.
    void startEditing();
    // End the editing; the text that the dialog holds comes back first.
    void termEditing();
    void finishEditing() { termEditing(); }

    Size getTextContentSize() const;
    bool isLabelVisible() const;
    void setLabelVisible(bool isVisible);
    bool isPlaceHolderLabelVisible() const;
    void setPlaceHolderLabelVisible(bool isVisible);

    void setContentSize(const Size& size) override;
    void onExit() override;

    void keyboardWillShow(const KeyboardInfo& info) override;
    void keyboardDidShow(const KeyboardInfo& info) override;
    void keyboardWillHide(const KeyboardInfo& info) override;
    void keyboardDidHide(const KeyboardInfo& info) override;

protected:
    // A tap on the box has ended: opens the dialog.
    virtual void touchDownAction(Control* sender);

private:
    void takeResult(const std::string& text);
    void showText();
    void fitText();

    EditBoxDelegate* m_delegate = nullptr;
    TextDialogSettings m_settings;
    float m_fontSize = 0;
    // The children own them.
    TextLabel* m_label = nullptr;
    TextLabel* m_placeholder = nullptr;
    bool m_isEditing = false;
};

}  // namespace engine
