#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/controls/EditBox.h"
#include "net/http/ServerCall.h"
#include "ui/widgets/RZTouchStopLayer.h"

class RZPopupEditBox;
class RZPopupWindow;
class RZLabelTTF;

// Lets the player rewrite texts of his own. The server looks through them before they are saved;
// a text that it refuses can be changed.
class TextEditPopupLayer : public RZTouchStopLayer, private engine::EditBoxDelegate {
public:
    using Texts = std::vector<std::string>;
    // A success means that the server took the texts.
    using Send = std::function<void(const Texts&, RZHttpAgent&, AsyncCallback done)>;

    struct Box {
        std::string text;
        std::string placeholder;
        int maxLength = 0;
        float height = 34;
        bool isMandatory = true;
    };
    struct Contents {
        std::string title;
        std::string saveLabel;
        std::string closeLabel;
        // "%d" is how many characters are left.
        std::string remainingFormat;
        std::string note = {};
        // Set when the texts are shown once more before they are saved.
        std::string confirmLabel = {};
        std::string confirmNote = {};
        // Set when they are shown once more afterwards.
        std::string doneNote = {};
        // A row below the boxes, which can be changed only while they can.
        std::function<engine::Node*(int priority, bool isEditable)> createDetails = {};
        std::vector<Box> boxes;  // from the top
        Send verify;
        Send save;
        std::function<void(const Texts&)> saved;
    };

    static TextEditPopupLayer* create(Contents contents, int priority);
    bool init(Contents contents, int priority);
    using RZTouchStopLayer::init;

    void keyBackClicked() override;

private:
    void editBoxEditingDidEnd(engine::EditBox* box) override;
    enum class Step { Edit, Confirm, Done };
    void openPopup(Step step);
    void addButtons();
    void finish();
    void closePopup(std::function<void()> then);
    engine::Node* createBoxes();
    void showRemaining(size_t box);
    Texts getTexts() const;
    void verify();
    void save();
    void close();

    Contents m_contents;
    bool m_isEnabled = false;
    Step m_step = Step::Edit;
    // Children.
    RZPopupWindow* m_popup = nullptr;
    std::vector<RZPopupEditBox*> m_boxes;
    std::vector<RZLabelTTF*> m_remaining;
};
