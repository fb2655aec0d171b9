/*
 * Opens the profiles and friend request dialogues that screens show over themselves. A search
 * leads from a code to a player and on to askForFriendship, whose AskDialogue shows the row from
 * addRow, takes whenRoomForFriend as its check and sends the request. The steps are chained by
 * callbacks that run after the function which made them has returned, so they copy the player's
 * data and keep the screen by reference: the screen has to outlive them.
 */
#include "ui/social/PlayerPopups.h"

#include "data/social/FriendRequests.h"
#include "data/social/FriendSync.h"
#include "data/user/UserDataManager.h"
#include "sound/SoundManager.h"
#include "text/common.h"
#include "text/friend_search.h"
#include "text/message_list.h"
#include "ui/character/RZCharacterIconSprite.h"
#include "ui/popup/Popup.h"
#include "ui/popup/UserProfileLayer.h"
#include "ui/scene/AskServer.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/social/FriendRow.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZMenuItem.h"
#include "ui/widgets/RZPopupWindow.h"

namespace text = rzresource::friend_search;

void PlayerPopups::showProfile(RZNormalScene& screen, const std::string& userCode) {
    SoundManager::playTapSE();
    screen.popups().add(UserProfileLayer::create(userCode, TouchPriority::ABOVE_ALL));
}

std::function<void(RZPopupWindow& popup)> PlayerPopups::addRow(RZNormalScene& screen,
                                                               const FriendData& player,
                                                               bool opensProfile) {
    // The player is copied, since the popup calls this after addRow has returned.
    return [&screen, player, opensProfile](RZPopupWindow& popup) {
        FriendRow* row = FriendRow::createForFriend(player);
        if (RZCharacterIconSprite* icon = row->getIcon()) {
            icon->selfUpdate();
        }
        engine::Node* const sign = row->getProfile();
        // Without a sign there is nothing to tap; with opensProfile false it is hidden and gets no
        // menu item.
        if (sign) {
            sign->setVisible(opensProfile);
        }
        if (sign && opensProfile) {
            constexpr engine::Size kFinger{32, 32};
            RZMenuItem* item = RZMenuItem::create(
                [&screen, code = player.userCode] { showProfile(screen, code); });
            item->setContentSize(kFinger);
            // The menu hangs on the row itself at 0, 0, so the sign's position is raised by
            // TOP_MARGIN before the 32 by 32 tap area is laid there.
            item->setPosition(sign->getPosition() + engine::Point{0, FriendRow::TOP_MARGIN});
            RZMenu* menu = RZMenu::createWithItem(item);
            menu->setPosition({0, 0});
            menu->setTouchPriority(popup.getMenuButtonPriority() - 1);
            row->addChild(menu);
        }
        popup.addItem(row);
        popup.addHeight(static_cast<int>(FriendRow::TOP_MARGIN));
    };
}

void PlayerPopups::whenRoomForFriend(RZNormalScene& screen, std::function<void()> then) {
    // Asked now, since a login doesn't bring the known friends up to date.
    askServer(&screen, FriendSync::bringUpToDate,
              [&screen, then = std::move(then)](ASYNC_RESULT result) {
                  // After a failure nothing is known about the number of friends, so then isn't
                  // called and whatever waits for it doesn't happen.
                  if (result != ASYNC_RESULT_SUCCESS) {
                      return;
                  }
                  if (UserDataManager::getInstance().createUserData().isMaxFriend()) {
                      screen.popups().show(
                          {.title = rzresource::message_list::FRIENDS_REGISTRATION,
                           .rows = {8, rzresource::message_list::FRIENDS_REGISTRATION_MAX},
                           .buttons = {Popup::ok()}});
                  } else {
                      then();
                  }
              });
}

void PlayerPopups::askForFriendship(RZNormalScene& screen, const FriendData& player,
                                    bool opensProfile) {
    const int64_t id = player.userId;
    // After a failure, somebody who was searched for is shown again; a member's menu is still open.
    const auto end = [&screen, player, opensProfile](ASYNC_RESULT result) {
        // With opensProfile false a failure ends here; with true the whole dialogue opens again
        // for the same player, as often as it fails.
        if (result != ASYNC_RESULT_SUCCESS && opensProfile) {
            askForFriendship(screen, player, opensProfile);
        }
    };
    const auto addDetails = [addPlayer = addRow(screen, player, opensProfile),
                             code = player.userCode](RZPopupWindow& popup) {
        // The row has to be added first: the label that follows lands over it.
        addPlayer(popup);
        popup.addLabel("ID:" + code);  // above him
    };
    AskDialogue{.questions = {{text::FRINE_REGISTER, {text::FRINED_REQUEST_ASK}}},
                .addDetails = addDetails,
                .check = whenRoomForFriend,
                .request =
                    [id](RZHttpAgent& agent, AsyncCallback done) {
                        FriendRequests::fellowRequest(id, FELLOW_REQUEST_FROM_SEARCH, agent,
                                                      std::move(done));
                    },
                .done = text::SENT_FRIEND_REGISTER,
                .then = end,
                .width = WIDTH}
        .open(screen);
}

void PlayerPopups::searchAndAskForFriendship(RZNormalScene& screen, const std::string& userCode,
                                             bool opensProfile, std::function<void()> found) {
    const auto request = [userCode](RZHttpAgent& agent, auto done) {
        FriendRequests::search(userCode, agent, done);
    };
    askServer(&screen, request,
              [&screen, opensProfile, found = std::move(found)](
                  ASYNC_RESULT result, const std::optional<FriendData>& player) {
                  // There are three outcomes. With a player, found is called before the dialogue
                  // opens, so the screen can react first; success without a player gives the
                  // notice; a failure does nothing more here. found is empty by default, hence the
                  // test before the call.
                  if (player) {
                      if (found) {
                          found();
                      }
                      askForFriendship(screen, *player, opensProfile);
                  } else if (result == ASYNC_RESULT_SUCCESS) {
                      screen.popups().showNotice(text::PLAYER_NOT_FOUND);
                  }
              });
}
