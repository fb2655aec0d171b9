/*
 * Runs the alliance's chat: it prepares the chat with the server, then builds the list, the input
 * and the back button. New messages only mark the screen as outdated, and update() redraws the
 * list on the next frame. A post passes the local checks, then whenMember() asks the server
 * whether the player still belongs to this alliance, and endPost() closes it. m_isPosting keeps a
 * second post out meanwhile.
 */
#include "scenes/social/AllianceChatScene.h"

#include "data/social/AllianceChat.h"
#include "data/social/ChatStamps.h"
#include "data/social/UserAllianceDataManager.h"
#include "engine/Sprite.h"
#include "scenes/social/ChatInput.h"
#include "scenes/social/ChatList.h"
#include "sound/SoundManager.h"
#include "text/alliance_list.h"
#include "text/alliance_top.h"
#include "text/common.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/popup/Popup.h"
#include "ui/scene/AskServer.h"
#include "ui/social/EntryMenu.h"
#include "ui/social/PlayerPopups.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZMenuItemSprite.h"

namespace text = rzresource::alliance_top;

namespace {

constexpr engine::Size kListSize{298, 416};
constexpr float kListBottom = ChatInput::HEIGHT + 8;
// 12 above the list's bottom edge, so the button lies over the list's lower end.
constexpr float kBackHeight = ChatInput::HEIGHT + 20;

}  // namespace

void AllianceChatScene::initAppearance() {
    m_background = setBackground("chat_bg.png");
    // Anchored at the middle of its lower edge, so raise() can lift it by setting y to the height
    // alone.
    m_background->setAnchorPoint({0.5f, 0});
    m_background->setPosition({UtilityForKorvel::getGameWindowCenter().x, 0});
    startFade();
    const auto request = [](RZHttpAgent& agent, auto done) {
        AllianceChat::getInstance().prepare(agent, done);
    };
    // Nothing but the background exists until this succeeds; on failure the scene closes without
    // being built.
    askServer(this, request, [this](ASYNC_RESULT result) {
        result == ASYNC_RESULT_SUCCESS ? build() : popScene();
    });
}

void AllianceChatScene::build() {
    m_isBackKeyEnabled = true;
    m_list = ChatList::create(kListSize, [this](const std::string& code) { showMenu(code); });
    getBaseLayer()->addChild(m_list, 1);
    m_input = ChatInput::create(
        {.text = [this](const std::string& words) { postText(words); },
         .stamp = [this](int stamp) { postStamp(stamp); },
         .raised = [this](float height, float boxGrowth) { raise(height, boxGrowth); }});
    getBaseLayer()->addChild(m_input, 3);
    auto* back = RZMenuItemSprite::createWithFileName("chat_btn_back.png");
    back->enableTapAnimation();
    back->setCallback([this] { backButtonPressed(); });
    getBaseLayer()->addChild(UtilityForLayout::packageCommonButton(back, TouchPriority::LIST - 1),
                             2);
    m_back = back;
    // Gives the parts their first places, so it must come after m_back is set.
    raise(0, 0);
    LiveRoom::getInstance().addListener(this);
    // Makes the first update() show the messages that are there already, without waiting for a new
    // one.
    m_isOutdated = true;
    scheduleUpdate();
}

void AllianceChatScene::raise(float height, float boxGrowth) {
    // m_back is set last in build(), so once it is there the list is too; earlier calls are
    // ignored. The growth of the input box moves only the button: raise(200, 30) lifts list and
    // background by 200 and the button by 230.
    if (m_back) {
        const float x = UtilityForKorvel::getGameWindowCenter().x;
        m_back->setPosition({x - 138, kBackHeight + height + boxGrowth});
        m_list->setPosition({x - kListSize.width / 2, kListBottom + height});
        m_background->setPosition({x, height});
    }
}

void AllianceChatScene::update(float dt) {
    RZNormalScene::update(dt);
    RZCommonMenu::followDay(*this);
    // Reads and lowers the mark in one step, before drawing. Several changes between two frames
    // cost one redraw, and one that arrives during it isn't lost.
    if (!std::exchange(m_isOutdated, false)) {
        return;
    }
    const LiveRoom& room = LiveRoom::getInstance();
    const bool isChat = room.getKind() == RoomKind::AllianceChat;
    // If the live room is of another kind, the list is emptied rather than filled with foreign
    // messages.
    m_list->show(isChat ? room.messages() : LiveRoom::Messages());
    AllianceChat::getInstance().noteShown();
}

void AllianceChatScene::showMenu(const std::string& userCode) {
    if (isBusy()) {
        return;
    }
    m_input->closeAll();
    // A tap that belongs to no player still closes the input, but opens no menu.
    if (userCode.empty()) {
        return;
    }
    SoundManager::playTapSE();
    EntryMenu{.head = engine::Node::create(),
              .buttons = {{rzresource::alliance_list::MEMBER_MENU_PROFILE_BUTTON,
                           [this, userCode] { PlayerPopups::showProfile(*this, userCode); }}},
              .top = 260}
        .open(*this, rzresource::alliance_list::BACK_BUTTON);
}

// ---- posting ------------------------------------------------------------------------------------

void AllianceChatScene::postText(const std::string& words) {
    if (m_isPosting || isBusy()) {
        return;
    }
    SoundManager::playTapSE();
    using Refusal = AllianceChat::Refusal;
    // Checked before whenMember(), so a refused text costs no request and leaves m_isPosting down;
    // the player can correct it and try again.
    switch (AllianceChat::check(words, ChatInput::countRows(words), m_isReadOnly)) {
    case Refusal::Restricted: refuse(text::CHAT_POSTING_IS_RESTRICTED); return;
    case Refusal::TooLong: refuse(text::CHAT_CHARACTER_LIMIT_MESSAGE); return;
    case Refusal::Forbidden: refuse(text::CHAT_TABOOWORD_MESSAGE); return;
    case Refusal::None: break;
    }
    whenMember([this, words] {
        AllianceChat::getInstance().postText(
            words, whileAlive(this, [this, words](bool isPosted) { endPost(isPosted, words); }));
    });
}

void AllianceChatScene::postStamp(int stamp) {
    if (m_isPosting || isBusy()) {
        return;
    }
    SoundManager::playTapSE();
    // A stamp has no words to check, so the restriction is tested here directly.
    if (m_isReadOnly) {
        refuse(text::CHAT_POSTING_IS_RESTRICTED);
        return;
    }
    whenMember([this, stamp] {
        // Noted once membership is confirmed but before the answer to the post, so a stamp that
        // fails to post counts as used too.
        ChatStamps::ofAlliance().noteUse(stamp);
        AllianceChat::getInstance().postStamp(
            stamp, whileAlive(this, [this](bool isPosted) { endPost(isPosted, ""); }));
    });
}

void AllianceChatScene::whenMember(std::function<void()> post) {
    // Lowered again only by a successful post. The other outcomes end in popScene() or goHome(),
    // so the mark needn't be reset there.
    m_isPosting = true;
    m_input->closeAll();
    const auto request = [](RZHttpAgent& agent, auto done) {
        UserAllianceDataManager::getInstance().syncAllianceId(agent, done);
    };
    askServer(
        this, request,
        [this, post = std::move(post)](ASYNC_RESULT result) {
            if (result != ASYNC_RESULT_SUCCESS) {
                popScene();
            } else if (UserAllianceDataManager::getInstance().getAllianceId() == m_id) {
                post();
            } else {
                refuse(text::CHAT_NOT_BELONGS_TO_ALLIANCE_MESSAGE, [this] { goHome(); });
            }
        },
        Waiting::Clear);
}

void AllianceChatScene::endPost(bool isPosted, const std::string& words) {
    if (isPosted) {
        m_isPosting = false;
        m_input->clear(words);
    } else {
        refuse(text::CHAT_COULD_NOT_POST_MESSAGE, [this] { popScene(); });
    }
}

void AllianceChatScene::refuse(const std::string& why, std::function<void()> then) {
    // The input is closed first, so that it doesn't stay open beneath the popup. "then" runs from
    // the popup's button, which is how a failed post leaves the scene only after the message was
    // read.
    m_input->closeAll();
    popups().show({.title = rzresource::common::ERROR_STR,
                   .rows = {16, why},
                   .buttons = {Popup::ok(std::move(then))}});
}

void AllianceChatScene::backButtonPressed() {
    SoundManager::playTapSE();
    popScene();
}
