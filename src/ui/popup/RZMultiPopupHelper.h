#pragma once

#include <memory>
#include <optional>

#include "ui/popup/RZMultiPopupCommand.h"
#include "ui/popup/RZPopupHelper.h"

// The screen that a queue of popups belongs to.
class RZMultiPopupHelperListener {
public:
    virtual ~RZMultiPopupHelperListener() = default;

    // Without a z order the screen chooses.
    virtual void addPopup(engine::Node* popup, std::optional<int> zOrder) = 0;
    // The queue is empty.
    virtual void showPopupEnd() = 0;
};

// Shows the popups of its commands one after the other. A derived helper fills the queue in
// createPopups(); the owner then calls showNextPopup() once and checkPopupExecuteEnd() every frame.
class RZMultiPopupHelper : public RZPopupHelper {
public:
    ~RZMultiPopupHelper() override;

    void setListener(RZMultiPopupHelperListener* listener) { m_listener = listener; }
    virtual void createPopups() = 0;
    void addCommand(std::unique_ptr<RZMultiPopupCommand> command);

    void showNextPopup();
    virtual void checkPopupExecuteEnd();

    // ---- for the commands ----
    // False when nobody takes the popup.
    bool addNewPopup(RZPopupHelperPopupInterface* popup, std::optional<int> zOrder);
    // The next checkPopupExecuteEnd() goes on with the queue.
    void executeCommandEnd(RZMultiPopupCommand* command);

private:
    RZMultiPopupHelperListener* m_listener = nullptr;
    // By priority, the earlier first among equals.
    std::vector<std::unique_ptr<RZMultiPopupCommand>> m_commands;
    std::unique_ptr<RZMultiPopupCommand> m_current;
    bool m_hasCurrentEnded = false;
};
