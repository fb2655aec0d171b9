#pragma once

#include <functional>
#include <string>

#include "net/http/ServerCall.h"
#include "ui/scene/RZNormalScene.h"

struct Popup;

// Gives the player an id and a password, by which another device can take his account over.
class PublishPasswordScene : public RZNormalScene {
public:
    struct Credentials {
        std::string userCode;
        std::string password;
        std::string expiry;  // of the password

        std::string getClipboardText() const;
        // A link that opens the phone's mail with all of this in it.
        std::string getMailLink() const;
    };
    using Published = std::function<void(RZHttpAgent&, ASYNC_RESULT, const Credentials&)>;
    // The server makes up new credentials; the password given out before stops working.
    static void publish(RZHttpAgent& agent, const Published& done);

    // "back" makes the menu to which it leads back. From the title there are no header and footer.
    PublishPasswordScene(std::function<RZSceneBase*()> back, bool isFromTitle)
        : m_back(std::move(back)), m_isFromTitle(isFromTitle) {}

protected:
    void initAppearance() override;
    void backButtonPressed() override;

private:
    void ask();
    void open(const Popup& popup);
    void show(const Credentials& credentials);

    const std::function<RZSceneBase*()> m_back;
    const bool m_isFromTitle;
    engine::Node* m_popup = nullptr;  // a child
};
