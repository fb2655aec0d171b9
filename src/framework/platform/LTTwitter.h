#pragma once

#include <cstdint>
#include <string>

#include "framework/core/WeakPointer.h"

namespace lussetBase::Social::Twitter {

// Hears on the main thread how the sign-in and the posts went.
class LTTwitterListener {
public:
    virtual ~LTTwitterListener() = default;
    virtual void gotRequestToken(const std::string& token, const std::string& secret,
                                 const std::string& address) = 0;
    virtual void gotVerifier(const std::string& verifier) = 0;
    virtual void closedAuthorizePage() = 0;
    virtual void gotAccessToken(const std::string& token, const std::string& secret) = 0;
    virtual void updatedStatus() = 0;
    virtual void updatedStatusWithMedia() = 0;
    // Bit 0 of the flags is Java's, bit 8 tells that the sign-in is not valid.
    virtual void failed(const std::string& message, int first, int second,
                        const std::string& detail, uint32_t flags) = 0;
};

// Posts to the microblogging service after a sign-in by OAuth, which Java performs.
class LTTwitter {
public:
    // Null before initialize() and after dispose().
    static LTTwitter* m_pSelf;

    static int32_t initialize();
    static void dispose();

    // Whether there is an access token.
    bool isAvailable() const { return !m_accessToken.empty() && !m_accessSecret.empty(); }
    // Both fail for an empty text or path.
    int32_t statusUpdate(const std::string& text);
    int32_t statusUpdateWithMedia(const std::string& text, const std::string& mediaPath);

    void setConsumerKey(const std::string& key, const std::string& secret);
    void getOAuthRequestToken(const std::string& callbackAddress);
    void openAuthorizeURL(const std::string& address);
    void getVerifier(std::string& verifier);
    void getOAuthAccessToken(const std::string& token, const std::string& secret,
                             const std::string& verifier);
    void setAccessToken(const std::string& token, const std::string& secret);
    void refreshAuthorization();

    static bool isAuthorizationError(const std::string& text);

    WeakPointer<LTTwitterListener> listener;

private:
    std::string m_accessToken;
    std::string m_accessSecret;
};

}  // namespace lussetBase::Social::Twitter
