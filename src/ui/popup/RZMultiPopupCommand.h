#pragma once

#include <optional>

class RZMultiPopupHelper;
class RZPopupHelperPopupInterface;

// One popup of a queue. Smaller priorities come first.
class RZMultiPopupCommand {
public:
    explicit RZMultiPopupCommand(int priority) : m_priority(priority) {}
    virtual ~RZMultiPopupCommand() = default;

    int getPriority() const { return m_priority; }
    void setTouchPriority(int priority) { m_touchPriority = priority; }
    int getTouchPriority() const { return m_touchPriority; }
    void setHelper(RZMultiPopupHelper* helper) { m_helper = helper; }

    // Makes the popup and shows it, now or later.
    virtual void execute() = 0;
    // Whether the next command may run after this one.
    virtual bool isShowNextPopup() { return true; }

protected:
    // Without a popup the command is over.
    void showPopup(RZPopupHelperPopupInterface* popup, std::optional<int> zOrder = {});
    // Ends the command with its popup.
    void closePopup();
    // For buttons: with their sound.
    void closePopupByTap();
    // The popup has closed, or there is none.
    virtual void showNextPopup();

    RZMultiPopupHelper* getHelper() const { return m_helper; }

private:
    int m_priority;
    int m_touchPriority = -128;
    RZMultiPopupHelper* m_helper = nullptr;
};
