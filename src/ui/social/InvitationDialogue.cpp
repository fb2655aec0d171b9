#include "ui/social/InvitationDialogue.h"

#include "data/social/Invitations.h"
#include "engine/controls/EditBox.h"
#include "framework/core/Utf8.h"
#include "sound/SoundManager.h"
#include "text/common.h"
#include "text/invitation.h"
#include "ui/reward/GiftsLayer.h"
#include "ui/scene/AskServer.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/social/PlayerPopups.h"
#include "ui/widgets/RZPopupEditBox.h"
#include "ui/widgets/RZPopupWindow.h"

namespace text = rzresource::invitation;
using Accepted = std::function<void()>;
using Gifts = std::vector<QuestResult::Bonus>;

namespace {

constexpr size_t kDigits = 11;

// OK wakes once the code is whole.
class CodePopup : public engine::Node, private engine::EditBoxDelegate {
public:
    bool init(std::function<void(const std::string&)> entered,
              const std::function<void()>& closed) {
        constexpr int kOk = 1;
        m_window = RZPopupWindow::createMessagePopup(ScreenPopups::BUTTON_PRIORITY);
        m_window->addTwoButton(
            rzresource::common::OK_STR,
            [this, entered = std::move(entered)] {
                SoundManager::playTapSE();
                entered(m_box->getText());
            },
            rzresource::common::CLOSE, closed, kOk);
        m_window->getButtonByTag(kOk)->setEnabled(false);
        m_window->addHeight(RZPopupWindow::MARGIN);
        m_box = RZPopupEditBox::create();
        m_box->setMaxLength(kDigits);
        m_box->setInputMode(engine::InputMode::Number);
        m_box->setDefaultTouchPriority(ScreenPopups::BUTTON_PRIORITY);
        m_box->setDelegate(this);
        m_window->addItem(m_box);
        m_window->addHeight(RZPopupWindow::MARGIN / 2);
        m_window->addTextArea(text::INPUT_INVITATION_CODE_DESCRIPTION);
        m_window->addTitle(text::INPUT_INVITATION_CODE_TITLE);
        m_window->resizeHeight();
        addChild(m_window);
        return true;
    }
    using Node::init;

private:
    void editBoxEditingDidEnd(engine::EditBox* box) override {
        m_window->getButtonByTag(1)->setEnabled(utf8Length(box->getText()) == kDigits);
    }

    // Children.
    RZPopupWindow* m_window = nullptr;
    RZPopupEditBox* m_box = nullptr;
};

std::string questionFor(const FriendData& inviter) {
    return inviter.isFriend() ? text::CONFIRM_INVITATION_DESCRIPTION
                              : text::CONFIRM_INVITATION_DESCRIPTION_WITH_FRIEND_REQUEST;
}

// Whoever closes without a "yes" could enter no code any more if the inviter stayed known.
std::function<void()> leaving(RZNormalScene& screen, const Accepted& then = {}) {
    return screen.popups().closing([then] {
        Invitations::getInstance().forgetInviter();
        if (then) {
            then();
        }
    });
}

void celebrate(RZNormalScene& screen, const Gifts& gifts, const Accepted& accepted) {
    screen.popups().close(
        [&screen, gifts, accepted] { GiftsLayer::show(screen, gifts, accepted); });
}

// Who it is, after a code.
void confirmInviter(RZNormalScene& screen, const std::string& code, const FriendData& inviter,
                    const Accepted& accepted) {
    const auto close = leaving(screen);
    const auto accept = [&screen, code, accepted] {
        SoundManager::playTapSE();
        const auto request = [code](RZHttpAgent& agent, auto done) {
            Invitations::getInstance().accept(code, agent, done);
        };
        askServer(&screen, request, [&screen, accepted](ASYNC_RESULT result, const Gifts& gifts) {
            if (result == ASYNC_RESULT_SUCCESS) {
                celebrate(screen, gifts, accepted);
            } else {
                Invitations::getInstance().forgetInviter();
                screen.popups().close();
            }
        });
    };
    RZPopupWindow* popup =
        RZPopupWindow::createMessagePopup(ScreenPopups::BUTTON_PRIORITY, {PlayerPopups::WIDTH, 0});
    popup->addTwoButton(rzresource::common::OK_STR, accept, rzresource::common::CLOSE, close);
    popup->addHeight(RZPopupWindow::MARGIN);
    popup->addTextArea(questionFor(inviter));
    popup->addHeight(RZPopupWindow::MARGIN);
    PlayerPopups::addRow(screen, inviter, false)(*popup);
    popup->addTitle(text::CONFIRM_INVITATION_TITLE);
    popup->resizeHeight();
    screen.popups().show(popup, close);
}

void enterCode(RZNormalScene& screen, const Accepted& accepted) {
    const auto entered = [&screen, accepted](const std::string& code) {
        const auto request = [code](RZHttpAgent& agent, auto done) {
            Invitations::getInstance().confirm(code, agent, done);
        };
        askServer(&screen, request,
                  [&screen, code, accepted](ASYNC_RESULT, const std::optional<FriendData>& who) {
                      // Refused, the code can be changed.
                      if (who) {
                          screen.popups().close([&screen, code, accepted, inviter = *who] {
                              confirmInviter(screen, code, inviter, accepted);
                          });
                      }
                  });
    };
    const auto close = leaving(screen);
    screen.popups().show(engine::make<CodePopup>(entered, close), close);
}

// Somebody has asked for him by name.
void answerRequest(RZNormalScene& screen, const FriendData& inviter, const Accepted& accepted) {
    const auto close = leaving(screen);
    const auto accept = [&screen, accepted] {
        SoundManager::playTapSE();
        const auto request = [](RZHttpAgent& agent, auto done) {
            Invitations::getInstance().acceptRequest(agent, done);
        };
        askServer(&screen, request, [&screen, accepted](ASYNC_RESULT result, const Gifts& gifts) {
            if (result == ASYNC_RESULT_SUCCESS) {
                celebrate(screen, gifts, accepted);
            }
        });
    };
    const auto enter = leaving(screen, [&screen, accepted] { enterCode(screen, accepted); });
    RZPopupWindow* popup =
        RZPopupWindow::createMessagePopup(ScreenPopups::BUTTON_PRIORITY, {PlayerPopups::WIDTH, 0});
    popup->addCloseButton(close);
    popup->addHeight(RZPopupWindow::MARGIN / 2);
    popup->addButton(text::CONFIRM_INGAME_INVITATION_INPUT, enter);
    popup->addHeight(RZPopupWindow::MARGIN / 2);
    popup->addButton(RZPopupWindow::createButton(text::CONFIRM_INGAME_INVITATION_ACCEPT, accept,
                                                 RZPopupWindow::kNoTag,
                                                 RZCommonButton::BUTTON_RED));
    popup->addHeight(RZPopupWindow::MARGIN / 2);
    for (const std::string note : {text::CONFIRM_INGAME_INVITATION_ATTENTION_2.get(),
                                   text::CONFIRM_INGAME_INVITATION_ATTENTION_1.get()}) {
        popup->addTextArea(note, FontCodes::FONT_COLOR_RED, FontCodes::FONT_PATTERN_10);
        popup->addHeight(4);
    }
    popup->addTextArea(questionFor(inviter));
    popup->addHeight(RZPopupWindow::MARGIN);
    PlayerPopups::addRow(screen, inviter, false)(*popup);
    popup->addTitle(text::CONFIRM_INGAME_INVITATION_TITLE);
    popup->resizeHeight();
    screen.popups().show(popup, close);
}

}  // namespace

void InvitationDialogue::open(RZNormalScene& screen, std::function<void()> accepted) {
    if (!Invitations::getInstance().isInvited()) {
        enterCode(screen, accepted);
        return;
    }
    const auto request = [](RZHttpAgent& agent, auto done) {
        Invitations::getInstance().confirmRequest(agent, done);
    };
    askServer(&screen, request,
              [&screen, accepted](ASYNC_RESULT, const std::optional<FriendData>& inviter) {
                  if (inviter) {
                      answerRequest(screen, *inviter, accepted);
                  }
              });
}
