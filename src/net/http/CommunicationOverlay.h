#pragma once

#include <array>
#include <functional>
#include <string>

// The buttons of a request's popup: one of them, or the flags of several.
enum POPUP_BUTTON_TYPE : int {
    POPUP_BUTTON_OK = 1,
    POPUP_BUTTON_RETRY = 2,
    POPUP_BUTTON_ABORT = 4,
    POPUP_BUTTON_SUPPORT = 8,
};

// What the server says about a request that it refused.
struct ErrorReply {
    int code = 0;
    std::string message;  // empty when it said nothing
    // Translations by display language; empty ones fall back to the message.
    std::array<std::string, 4> translations;
};

// A popup that a request needs. The overlay knows the texts of all but the last kind.
struct RequestPopup {
    enum class Kind { CommunicationError, ResponseError, UnexpectedError, Result };

    Kind kind = Kind::CommunicationError;
    int buttons = POPUP_BUTTON_OK;
    int statusCode = -1;  // of a response error
    ErrorReply reply;
    std::string title;  // of a result
    std::string message;
};

// What the request agent asks of the screen. The communicating overlay of the running screen is it;
// tests have their own.
class CommunicationOverlay {
public:
    virtual ~CommunicationOverlay() = default;

    // The animated picture that says that the game talks to the server.
    virtual void showCommunicatingPopup(float delay) = 0;
    virtual void closeCommunicatingPopup(bool animated) = 0;
    // One popup at a time. The callback gets the button that was pressed, also by the back key.
    virtual void showPopup(const RequestPopup& popup,
                           std::function<void(POPUP_BUTTON_TYPE)> callback) = 0;
    virtual void openSupportPage() = 0;
    // Back to the title.
    virtual void goInitializeScene() = 0;
};
