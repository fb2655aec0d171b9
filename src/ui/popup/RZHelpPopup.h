#pragma once

#include <string>
#include <vector>

#include "ui/popup/RZMultiPopupCommand.h"
#include "ui/popup/RZPopupHelperPopup.h"

// Pages of help pictures over an OK button.
class RZHelpPopup : public RZPopupHelperPopup {
public:
    struct Options {
        std::vector<std::string> pages;  // their pictures' files
        // The button rests until the last page was seen.
        bool isOkLocked = false;
        int touchPriority = -1;
    };

    static RZHelpPopup* create(const Options& options, const TapAction& close);

    bool init(const Options& options, const TapAction& close);
    using RZPopupHelperPopup::init;

    bool isOkEnabled() const;
    // Like the button, also when that still rests.
    void backKeyPressed() override { m_close(nullptr); }

private:
    TapAction m_close;
};

// Shows one in a queue of popups.
class RZHelpPopupCommand : public RZMultiPopupCommand {
public:
    using RZMultiPopupCommand::RZMultiPopupCommand;

    void setParameter(RZHelpPopup::Options options, std::function<void()> closed = {});
    void execute() override;

private:
    RZHelpPopup::Options m_options;
    std::function<void()> m_closed;
};
