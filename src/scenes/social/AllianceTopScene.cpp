/*
 * Fetches one alliance, loads the figures of its members' leaders and only then builds the island,
 * the header and the buttons. What is offered depends on two ids: m_id, the alliance on the
 * screen, and the player's own, which is read afresh at each question. m_alliance is filled before
 * the screen is built, and the later methods use it without a check. After a join, an edit or a
 * look at the player's current alliance a new scene takes over; a request made or withdrawn is
 * only noted in m_alliance, and its button is made again.
 */
#include "scenes/social/AllianceTopScene.h"

#include <set>

#include "data/character/CharacterDataDetail.h"
#include "data/character/VersusForms.h"
#include "data/raid/VinclaBattleEventDataManager.h"
#include "data/social/AllianceChat.h"
#include "data/social/AllianceRequests.h"
#include "data/social/UserAllianceDataManager.h"
#include "data/user/UserDataManager.h"
#include "db/models/user/UserConditionModel.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "scenes/social/AllianceChatScene.h"
#include "scenes/social/AllianceDialogues.h"
#include "scenes/social/AllianceIsland.h"
#include "scenes/social/AllianceListScene.h"
#include "scenes/social/AllianceMessageBar.h"
#include "scenes/social/MemberListScene.h"
#include "sound/SoundManager.h"
#include "text/alliance_top.h"
#include "ui/animation/UIAnimation.h"
#include "ui/download/ResourceUpdateLayer.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/alliance_top.h"
#include "ui/layout/attention_badge.h"
#include "ui/popup/HelpTopics.h"
#include "ui/popup/Popup.h"
#include "ui/scene/AskServer.h"
#include "ui/social/EntryMenu.h"
#include "ui/social/PlayerPopups.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZMenuItemSprite.h"

namespace text = rzresource::alliance_top;
using namespace rzlayout::alliance_top;
using engine::Node;
using engine::Point;
using engine::Sprite;

namespace {

// An id of 0 means that the player is in no alliance.
int64_t ownId() {
    return UserAllianceDataManager::getInstance().getAllianceId();
}

Sprite* createMark() {
    return UtilityForLayout::safeCreateForCCSprite(
        rzlayout::attention_badge::COMMON_ATTENTION_CIRCLE.getFilename());
}

}  // namespace

// The id is fixed at construction, so a scene made after a join or a sync shows the alliance the
// player is in by then.
AllianceTopScene::AllianceTopScene() : m_id(ownId()) {}

bool AllianceTopScene::isOwn() const {
    return m_id == ownId();
}

void AllianceTopScene::initAppearance() {
    setBackground(ISLAND_BG.getFilename());
    startFade();
    ask();
}

void AllianceTopScene::ask() {
    const auto request = [id = m_id](RZHttpAgent& agent, auto done) {
        AllianceRequests::fetch(id, agent, done);
    };
    // The result code is not looked at: an answer without an alliance is what counts as failure,
    // and it leads home.
    askServer(this, request, [this](ASYNC_RESULT, std::optional<Alliance> alliance) {
        alliance ? takeAlliance(std::move(alliance)) : goHome();
    });
}

void AllianceTopScene::takeAlliance(std::optional<Alliance> alliance) {
    m_alliance = std::move(alliance);
    // The id held here makes it his own alliance, but the server's answer gives him no role in it.
    // The held id is out of date then and is synced before anything is built.
    if (isOwn() && m_alliance->role == AllianceRole::None) {
        lookAgain();
        return;
    }
    // Each leader adds his own id and, where a whole form can be made of him, that form's
    // character too. The set drops duplicates: leaders 5, 5 and 9 ask for 5 and 9 once each.
    // Members without a leader add nothing.
    std::set<int64_t> ids;
    for (const AllianceMember& member : m_alliance->members) {
        if (member.player.leader) {
            ids.insert(member.player.getLeaderId());
            if (const auto whole = VersusForms::createWhole(*member.player.leader)) {
                ids.insert(whole->characterId);
            }
        }
    }
    // The screen is built from the callback, so the island does not ask for figures that are still
    // to be loaded.
    loadResources(this, m_figures, RESOURCE_CHARACTER_SD, {ids.begin(), ids.end()},
                  {this, &AllianceTopScene::build});
}

// Somebody has removed him meanwhile.
void AllianceTopScene::lookAgain() {
    const auto request = [](RZHttpAgent& agent, auto done) {
        UserAllianceDataManager::getInstance().syncAllianceId(agent, done);
    };
    askServer(this, request, [this](ASYNC_RESULT result) {
        // Only a different alliance is worth a new scene. Held id 7 and synced id 9 open 9; a
        // failure, 0 or 7 again lead home. Without the last test the new scene would find no role
        // once more and sync again, round and round.
        const bool isElsewhere = result == ASYNC_RESULT_SUCCESS && ownId() != 0 && ownId() != m_id;
        isElsewhere ? static_cast<void>(replaceScene(new AllianceTopScene)) : goHome();
    });
}

// ---- the screen ---------------------------------------------------------------------------------

void AllianceTopScene::build() {
    m_isBackKeyEnabled = true;
    getBaseLayer()->addChild(
        AllianceIsland::create(m_alliance->members, [this](const AllianceMember& member) {
            if (!isBusy()) {
                PlayerPopups::showProfile(*this, member.player.userCode);
            }
        }));
    // Must come before the header is filled and before the upper buttons, which are hung on this
    // menu.
    setCommonMenu(HEADER_ALLIANCE);
    getCommonMenu()->getHeader().setAllianceData(m_alliance->line.data);
    getCommonMenu()->setDayChangeChecked(true);
    addUpperButtons();
    addLowerButtons();
    // A player who is in an alliance already gets no button to ask for another.
    if (ownId() == 0) {
        addRequestButton();
    }
    if (isOwn() && !m_alliance->message.empty()) {
        getBaseLayer()->addChild(
            AllianceMessageBar::create(m_alliance->message, m_alliance->messageUpdatedAt), 3);
    }
    LiveRoom::getInstance().addListener(this);
    SoundManager::playBGM("bgm_gatheringIsland_top.awb");
}

RZMenuItemSprite* AllianceTopScene::createButton(const rzlayout::Layout& layout,
                                                 std::function<void()> tap) {
    RZMenuItemSprite* item = UtilityForLayout::createRZMenuItemSpriteFromRZLayout(layout);
    // A layout with a width is placed by its centre; one without a width only gives a point, its
    // origin.
    item->setPosition(layout.getRect().width > 0 ? layout.getCenterPoint()
                                                 : layout.getRect().origin());
    item->enableTapAnimation();
    // The check stands before the sound, so a tap while the scene is busy neither clicks nor acts.
    item->setCallback([this, tap = std::move(tap)] {
        if (!isBusy()) {
            SoundManager::playTapSE();
            tap();
        }
    });
    return item;
}

// The item goes into the scene inside a package, but the item itself is returned, so that callers
// can hang plates and marks on it.
engine::MenuItem* AllianceTopScene::addButton(const rzlayout::Layout& layout,
                                              std::function<void()> tap) {
    RZMenuItemSprite* const item = createButton(layout, std::move(tap));
    getBaseLayer()->addChild(UtilityForLayout::packageCommonButton(item, TouchPriority::TITLE), 2);
    return item;
}

// The button leaves the touches to whatever opens over the header.
void AllianceTopScene::addHeaderButton(const rzlayout::Layout& layout, std::function<void()> tap) {
    RZMenuItemSprite* const item = createButton(layout, std::move(tap));
    item->setCheckCallback([this](auto&&...) { return !isBusy(); });
    getCommonMenu()->addLayerAboveHeaderMenu(
        UtilityForLayout::packageCommonButton(item, TouchPriority::ABOVE_ALL));
}

void AllianceTopScene::addUpperButtons() {
    addHeaderButton(HELP_BUTTON, [this] { showHelp(); });
    if (isOwn()) {
        addHeaderButton(EDIT_BUTTON, [this] { showEditMenu(); });
    } else {
        addHeaderButton(BACK_BUTTON, [this] { goBack(); });
    }
}

void AllianceTopScene::addLowerButtons() {
    engine::MenuItem* members = addButton(MEMBER_LIST_BUTTON, [this] {
        replaceScene(
            new MemberListScene(MemberListScene::ofAlliance(m_alliance->line.data, m_wayBack)));
    });
    Sprite* plate = UtilityForLayout::safeCreateForCCSprite("pirates_alliance_list_bg.png");
    // The plate's centre lies on the button's lower edge, so half of it hangs below.
    plate->setPosition({members->getContentSize().width / 2, 0});
    RZLabelTTF* count = RZLabelTTF::createNormalFont(
        formatText("%d/%d", m_alliance->line.memberCount, AllianceLine::MOST_MEMBERS),
        FontCodes::FONT_PATTERN_10);
    count->setPosition({plate->getContentSize().width / 2, plate->getContentSize().height / 2});
    plate->addChild(count);
    members->addChild(plate, 1);
    // What follows is for the player's own alliance. For another one m_unread stays null, which
    // showUnread allows for.
    if (!isOwn()) {
        return;
    }
    // A time of 0 gives no mark, and members who are not officers do not see one either.
    if (m_alliance->latestRequestAt != 0 && isOfficer(m_alliance->role)) {
        Sprite* mark = createMark();
        mark->setPosition({40, 40});
        members->addChild(mark, 2);
    }
    // The list is pushed over this scene, which stays below it, so nothing has to be done on the
    // way back. The data gives the list this alliance's header.
    addButton(ALLIANCE_LIST_BUTTON,
              [this] { pushScene(new AllianceListScene([] {}, m_alliance->line.data)); });
    engine::MenuItem* chat = addButton(ALLIANCE_CHAT_BUTTON, [this] { openChat(); });
    m_unread = createMark();
    m_unread->setPosition({chat->getContentSize().width - 8, chat->getContentSize().height - 8});
    // Hidden at first, so that showUnread sees the change to visible and plays the animation if
    // something is unread already.
    m_unread->setVisible(false);
    chat->addChild(m_unread, 1);
    showUnread();
}

// Also called again after a request is made or withdrawn, to swap the button for its counterpart.
void AllianceTopScene::addRequestButton() {
    if (m_requestButton) {
        // The button's parent is the package that addButton put around it; removing the button
        // alone would leave that behind.
        m_requestButton->getParent()->removeFromParent();
    }
    // The pending request may be for another alliance. With 9 requested and 7 on the screen the
    // button still offers to ask, and the dialogue is told of 9.
    const bool isRequested = m_alliance->requested && m_alliance->requested->data.id == m_id;
    m_requestButton =
        addButton(isRequested ? REQUEST_CANCEL_BUTTON : REQUEST_BUTTON, [this] { request(); });
}

void AllianceTopScene::request() {
    using AllianceRequests::Joined;
    // The same test as for the button's picture decides what a tap does, so the two agree as long
    // as the button is made anew after each change of the request.
    const AllianceLine& line = m_alliance->line;
    if (m_alliance->requested && m_alliance->requested->data.id == m_id) {
        AllianceDialogues::askToWithdraw(*this, line, [this](ASYNC_RESULT result) {
            if (result != ASYNC_RESULT_SUCCESS) {
                goHome();
                return;
            }
            m_alliance->requested.reset();
            addRequestButton();
        });
        return;
    }
    AllianceDialogues::askToJoin(*this, line, m_alliance->requested, [this](Joined joined) {
        if (joined == Joined::No) {
            goHome();
        } else if (joined == Joined::Yes) {
            // He has been taken in at once: the new scene reads his alliance's id for itself.
            topScene(new AllianceTopScene);
        } else {
            // The request is waiting for an answer. Noting this alliance as the requested one
            // turns the button into the one that cancels.
            m_alliance->requested = m_alliance->line;
            addRequestButton();
        }
    });
}

// ---- help and changes ---------------------------------------------------------------------------

void AllianceTopScene::showHelp() {
    constexpr int kHeight = 240;
    showHelpPictures(*this, {"pirates_alliance_help_01.png"}, kHeight);
}

void AllianceTopScene::showEditMenu() {
    // Wraps an action so that the menu closes first and the action runs as the follow-up of
    // closing; a dialogue it opens does not come up under the menu.
    const auto closing = [this](std::function<void()> then) {
        return [this, then = std::move(then)] { popups().close(then); };
    };
    const AllianceLine& line = m_alliance->line;
    // False while an alliance event runs, and handed to both buttons that would end a membership:
    // dissolving and leaving.
    const bool mayEnd = !isAllianceEventRunning();
    std::vector<EntryMenu::Button> buttons{
        {text::EDIT_SELECT_PROFILE, closing([this] {
             PlayerPopups::showProfile(
                 *this, UserDataManager::getInstance().createUserData().getFriendCode());
         })}};
    if (m_alliance->role == AllianceRole::Captain) {
        buttons.push_back({text::EDIT_SELECT_ALLIANCE_INFO, closing([this] {
                               AllianceDialogues::edit(*this, *m_alliance, [this] {
                                   // The scene is made anew with the same id and way back, so the
                                   // edited data is fetched from the server.
                                   replaceScene(new AllianceTopScene(m_id, m_wayBack));
                               });
                           })});
        // The capture copies the line itself, although the local name is a reference, so the
        // dialogue does not depend on m_alliance.
        buttons.push_back({text::EDIT_SELECT_ALLIANCE_DISSOLUTION,
                           closing([this, line] { AllianceDialogues::askToDissolve(*this, line); }),
                           mayEnd});
    }
    buttons.push_back({text::EDIT_SELECT_ALLIANCE_SECESSION,
                       closing([this, line] { AllianceDialogues::askToLeave(*this, line); }),
                       mayEnd});
    EntryMenu{.head = Node::create(), .buttons = std::move(buttons), .top = 299, .pitch = 40}.open(
        *this, text::EDIT_SELECT_BACK);
}

// ---- the chat -----------------------------------------------------------------------------------

void AllianceTopScene::showUnread() {
    // A change in the room can also arrive while another alliance is shown, which has no chat
    // button.
    if (!m_unread) {
        return;
    }
    const bool wasShown = m_unread->isVisible();
    m_unread->setVisible(AllianceChat::getInstance().hasUnread());
    // Only the step from hidden to visible is animated: three messages in a row push the mark
    // once.
    if (m_unread->isVisible() && !wasShown) {
        UIAnimation::buttonPushAction(m_unread);
    }
}

// What came while he was in the chat is read, but the marks have counted it in the meantime.
void AllianceTopScene::callbackFromPopScene() {
    showUnread();
    getCommonMenu()->getFooter().getMarks().refreshChat();
}

void AllianceTopScene::openChat() {
    // Captured by copy below, because the player answers the notice long after this method has
    // returned.
    const auto open = [this] {
        pushScene(new AllianceChatScene(m_id, m_alliance->line.data, m_alliance->isChatReadOnly));
    };
    if (UserConditionModel::isShowedAllianceChatDisclaimerNoticeFlag()) {
        open();
        return;
    }
    const auto agree = [open] {
        // The flag is set on agreement only; after a no, the notice comes again at the next tap.
        UserConditionModel::updateShowedAllianceChatDisclaimerNoticeFlag(true);
        open();
    };
    popups().show(
        {.rows = {PopupRow::left(text::CHAT_DISCLAIMER_NOTICE, FontCodes::FONT_PATTERN_11)},
         .buttons = {Popup::yes(agree), Popup::no()}});
}

// From the player's own alliance only the footer leads away.
void AllianceTopScene::backButtonPressed() {
    if (!isOwn()) {
        SoundManager::playTapSE();
        goBack();
    }
}

// A member of some alliance returns to his own. Anybody else goes to the list, which is given
// m_wayBack so that it can still lead to the screen the visit came from.
void AllianceTopScene::goBack() {
    if (ownId() != 0) {
        topScene(new AllianceTopScene);
    } else {
        replaceScene(new AllianceListScene(m_wayBack));
    }
}
