#pragma once

#include <string>

#include "framework/core/WeakPointer.h"

namespace lussetBase::Social {

// Hears on the main thread how the sign-in and the posts went.
class LTFacebookListener {
public:
    virtual ~LTFacebookListener() = default;
    virtual void authorized(int result) = 0;
    virtual void postedPhoto(int result) = 0;
};

// Signs in and posts to the social network by way of its kit on the Java side.
class LTFacebook {
public:
    static LTFacebook* getInstance();

    void authorize();
    bool isAuthorized() const;
    void clearAuthSession();
    void statusUpdate(const std::string& text);
    void statusUpdateWithMedia(const std::string& text, const std::string& mediaPath);

    WeakPointer<LTFacebookListener> listener;
};

}  // namespace lussetBase::Social
