/*
 * Leads the player from an invitation to its gifts, along one of two ways. If he is already
 * invited, open() fetches the inviter and answerRequest() asks whether he accepts; otherwise
 * enterCode() takes a code and confirmInviter() shows whose it is. Both ways end in celebrate(),
 * and only from there is "accepted" passed on to the gifts. The inviter is remembered in
 * Invitations between the steps, so the ways out without a "yes" call forgetInviter().
 */
#include "ui/social/InvitationDialogue.h"

#include "data/social/Invitations.h"
#include "engine/controls/EditBox.h"
#include "framework/core/Utf8.h"
#include "text/common.h"
#include "text/invitation.h"
#include "ui/popup/Popup.h"
#include "ui/reward/GiftsLayer.h"
#include "ui/scene/AskServer.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/social/PlayerPopups.h"
#include "ui/widgets/RZPopupEditBox.h"

namespace text = rzresource::invitation;
using Accepted = std::function<void()>;
using Gifts = std::vector<QuestResult::Bonus>;

namespace {

// Both the most that the box takes and the length at which OK can be tapped, so a code has to have
// exactly this many digits.
constexpr size_t kDigits = 11;

std::string questionFor(const FriendData& inviter) {
    // Accepting someone who isn't a friend yet brings a friend request with it, and the text says
    // so.
    return inviter.isFriend() ? text::CONFIRM_INVITATION_DESCRIPTION
                              : text::CONFIRM_INVITATION_DESCRIPTION_WITH_FRIEND_REQUEST;
}

// Whoever closes without a "yes" could enter no code any more if the inviter stayed known.
void forgetInviter() {
    Invitations::getInstance().forgetInviter();
}

void celebrate(RZNormalScene& screen, const Gifts& gifts, const Accepted& accepted) {
    // The gifts open only when the popup has closed. They are captured as copies, since the reply
    // they came in may be gone by then.
    screen.popups().close(
        [&screen, gifts, accepted] { GiftsLayer::show(screen, gifts, accepted); });
}

// Shows whose code it is that the player has entered, and asks whether he accepts.
void confirmInviter(RZNormalScene& screen, const std::string& code, const FriendData& inviter,
                    const Accepted& accepted) {
    // The button has "stays" set, so the popup remains while the request runs and the handler has
    // to close it, in both cases.
    const auto accept = [&screen, code, accepted] {
        const auto request = [code](RZHttpAgent& agent, auto done) {
            Invitations::getInstance().accept(code, agent, done);
        };
        askServer(&screen, request, [&screen, accepted](ASYNC_RESULT result, const Gifts& gifts) {
            if (result == ASYNC_RESULT_SUCCESS) {
                celebrate(screen, gifts, accepted);
            } else {
                // A refusal ends like the close button: the inviter is forgotten, and the player
                // can start again with a code.
                forgetInviter();
                screen.popups().close();
            }
        });
    };
    screen.popups().show(
        {.title = text::CONFIRM_INVITATION_TITLE,
         .rows = {PlayerPopups::addRow(screen, inviter, false), questionFor(inviter)},
         .width = PlayerPopups::WIDTH,
         .buttons = {{.label = rzresource::common::OK_STR, .then = accept, .stays = true},
                     Popup::close(forgetInviter)}});
}

void enterCode(RZNormalScene& screen, const Accepted& accepted) {
    RZPopupEditBox* const box = RZPopupEditBox::create();
    box->setMaxLength(kDigits);
    box->setInputMode(engine::InputMode::Number);
    box->setDefaultTouchPriority(ScreenPopups::BUTTON_PRIORITY);
    const auto entered = [&screen, accepted, box] {
        // Read at the tap and copied from there on. The box belongs to the popup, which is closed
        // before confirmInviter() needs the code.
        const std::string code = box->getText();
        const auto request = [code](RZHttpAgent& agent, auto done) {
            Invitations::getInstance().confirm(code, agent, done);
        };
        askServer(&screen, request,
                  [&screen, code, accepted](ASYNC_RESULT, const std::optional<FriendData>& who) {
                      // When the code is refused, its popup stays, so that it can be changed.
                      if (who) {
                          // The inviter is copied out of the reply, because the next popup opens
                          // only after this one has closed.
                          screen.popups().close([&screen, code, accepted, inviter = *who] {
                              confirmInviter(screen, code, inviter, accepted);
                          });
                      }
                  });
    };
    // Ten digits leave OK disabled, the eleventh enables it. utf8Length() counts characters rather
    // than bytes, so a wide digit counts as one.
    const auto isWhole = [box] { return utf8Length(box->getText()) == kDigits; };
    screen.popups().show(
        {.title = text::INPUT_INVITATION_CODE_TITLE,
         .rows = {text::INPUT_INVITATION_CODE_DESCRIPTION, 8, box},
         .buttons = {
             {.label = rzresource::common::OK_STR, .then = entered, .when = isWhole, .stays = true},
             Popup::close(forgetInviter)}});
}

// The inviter has asked for the player by name.
void answerRequest(RZNormalScene& screen, const FriendData& inviter, const Accepted& accepted) {
    const auto accept = [&screen, accepted] {
        const auto request = [](RZHttpAgent& agent, auto done) {
            Invitations::getInstance().acceptRequest(agent, done);
        };
        askServer(&screen, request, [&screen, accepted](ASYNC_RESULT result, const Gifts& gifts) {
            // After a failure the popup stays open and the inviter stays known, so the player can
            // accept again or enter a code instead.
            if (result == ASYNC_RESULT_SUCCESS) {
                celebrate(screen, gifts, accepted);
            }
        });
    };
    const auto enter = [&screen, accepted] {
        // The known inviter has to go first, or the code entered next could not be taken.
        forgetInviter();
        enterCode(screen, accepted);
    };
    constexpr auto kSmall = FontCodes::FONT_PATTERN_10;
    screen.popups().show(
        {.title = text::CONFIRM_INGAME_INVITATION_TITLE,
         .rows = {PlayerPopups::addRow(screen, inviter, false), questionFor(inviter), 4,
                  PopupRow::red(text::CONFIRM_INGAME_INVITATION_ATTENTION_1, kSmall), 4,
                  PopupRow::red(text::CONFIRM_INGAME_INVITATION_ATTENTION_2, kSmall), 8,
                  PopupRow::buttons({{.label = text::CONFIRM_INGAME_INVITATION_ACCEPT,
                                      .then = accept,
                                      .stays = true,
                                      .color = RZCommonButton::BUTTON_RED}}),
                  8, PopupRow::buttons({{text::CONFIRM_INGAME_INVITATION_INPUT, enter}}), 8},
         .width = PlayerPopups::WIDTH,
         .buttons = {Popup::close(forgetInviter)}});
}

}  // namespace

void InvitationDialogue::open(RZNormalScene& screen, std::function<void()> accepted) {
    // Asked before any popup is shown, because an invited player has no need of a code.
    if (!Invitations::getInstance().isInvited()) {
        enterCode(screen, accepted);
        return;
    }
    const auto request = [](RZHttpAgent& agent, auto done) {
        Invitations::getInstance().confirmRequest(agent, done);
    };
    askServer(&screen, request,
              [&screen, accepted](ASYNC_RESULT, const std::optional<FriendData>& inviter) {
                  // Without an inviter in the reply no popup opens here, and "accepted" isn't
                  // called.
                  if (inviter) {
                      answerRequest(screen, *inviter, accepted);
                  }
              });
}
