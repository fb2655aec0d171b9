#pragma once

#include "ui/widgets/RZPopupWindow.h"

class RZLoadingGuage;

// Says that the game is busy, and with what. It has no buttons; its owner takes it away.
class RZLoadingPopup : public RZPopupWindow {
public:
    // A request is under way.
    static RZLoadingPopup* createForConnect();
    // The title holds "%s" for the size of what comes; the message is there to read meanwhile.
    static RZLoadingPopup* createForQuestDownload(const std::string& titleFormat,
                                                  const std::string& message, int64_t byteCount);
    static RZLoadingPopup* createForDonGameDownload();
    static RZLoadingPopup* createForAllDownload();
    static RZLoadingPopup* createForClearResource();
    // The ships of the board game sail by themselves.
    static RZLoadingPopup* createForAutoVoyageStart();

    // For those with a gauge; the others ignore it.
    void setProgressPercentage(float percent);

private:
    static RZLoadingPopup* createEmpty();
    void addGauge(const std::string& format, const rzlayout::Layout& label);

    RZLoadingGuage* m_gauge = nullptr;  // a child
};
