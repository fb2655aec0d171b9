/*
 * Opens the popups that explain a crew: its team skills, the captain's skill, the members' skills,
 * what it lacks and what an event adds. Most functions take a closing action from the screen's
 * popups, build the popup with it and hand both to show(), so the popup's own button and the
 * screen close it in the same way. Callbacks hold the screen by reference, so it has to outlive
 * the popups. Nothing is stored here between calls.
 */
#include "scenes/deck/CrewPopups.h"

#include "data/character/CharacterDataDetail.h"
#include "data/deck/Deck.h"
#include "db/models/master/character/MstLeaderActionHelpModel.h"
#include "framework/core/TextFormat.h"
#include "scenes/deck/CrewParts.h"
#include "sound/SoundManager.h"
#include "text/character_detail.h"
#include "text/deck_edit.h"
#include "text/deck_select.h"
#include "ui/popup/HelpPopups.h"
#include "ui/popup/HelpTopics.h"
#include "ui/popup/Popup.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/skill/CrewSkills.h"
#include "ui/skill/SkillPopup.h"
#include "ui/skill/SkillPopups.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZMenuItemSprite.h"
#include "ui/widgets/RZPopupWindow.h"

namespace text = rzresource::deck_select;
using EventCharacterBoosts::Event;

namespace {

constexpr int kPriority = ScreenPopups::BUTTON_PRIORITY;

void showTeamSkill(RZNormalScene& screen, int type, int plus) {
    const auto close = screen.popups().closing();
    screen.popups().show(
        SkillPopups::createTeamSkillDetailPopup(type, plus, false, close, kPriority), close);
}

void showCaptainSkillHelp(RZNormalScene& screen, int helpId) {
    constexpr int kPages = 9;
    constexpr int kDigits = 2;
    constexpr int kHeight = 300;
    // The id becomes part of the pictures' names: 12 gives the prefix "leaderaction_help_12_".
    const std::string prefix = formatText("leaderaction_help_%d_", helpId);
    showHelpPictures(screen, UtilityForPopup::getPagerHelpItems(prefix, kPages, kDigits), kHeight);
}

// What a friend's captain adds in an event.
std::string helperNotice(Event event, bool bringsTickets) {
    // The title is always there. A raid can add two lines, the second only if the helper brings
    // tickets, while Trail adds none.
    std::string notice = text::FRIEND_HELPER_BOOST_NOTICE_TITLE;
    switch (event) {
    case Event::MapGame: notice += text::FRIEND_HELPER_BOOST_NOTICE_MAPGAME.get(); break;
    case Event::Score: notice += text::FRIEND_HELPER_BOOST_NOTICE_SCORE_EVENT.get(); break;
    case Event::Raid:
        notice += text::FRIEND_HELPER_BOOST_NOTICE_VINCLA_GACHA_TICKET.get();
        if (bringsTickets) {
            notice += text::FRIEND_HELPER_BOOST_NOTICE_VINCLA_SUPER_BOSS_TICKET.get();
        }
        break;
    case Event::Trail: break;
    }
    return notice;
}

}  // namespace

void CrewPopups::showTeamSkills(RZNormalScene& screen, const TeamSkills& skills) {
    SoundManager::playTapSE();
    const auto close = screen.popups().closing();
    // The skills are copied into the callback because the caller's may be gone when the player
    // taps. The tag of the tapped board is the type of its skill, from which the plus is looked
    // up.
    const auto explain = [&screen, skills](engine::MenuItem* board) {
        SoundManager::playTapSE();
        showTeamSkill(screen, board->getTag(), skills.getSkillPlus(board->getTag()));
    };
    screen.popups().show(SkillPopups::createTeamSkillListPopup(skills, explain, close, kPriority),
                         close);
}

void CrewPopups::showCaptainSkill(RZNormalScene& screen, const CharacterDataDetail& captain) {
    SoundManager::playTapSE();
    const auto close = screen.popups().closing();
    RZPopupWindow* popup = SkillPopups::createCaptainDetailPopup(captain, close, kPriority);
    // A captain may have no leader skill, and a skill may have no help; in both cases the popup
    // comes without the button.
    const auto& skill = captain.leaderSkill;
    const auto page =
        skill ? MstLeaderActionHelpModel::createLeaderActionHelp(skill->id) : std::nullopt;
    if (page) {
        auto* help = RZMenuItemSprite::createWithFileName("common_help_btn_simple.png");
        // The height counts from the popup's lower edge, so the button keeps its distance from the
        // top: at a height of 400 it stands at 380.
        help->setPosition({267, popup->getContentSize().height - 20});
        // The id is copied, since the page is gone by the time the button is tapped.
        help->setCallback([&screen, helpId = page->serverId.value()] {
            SoundManager::playTapSE();
            showCaptainSkillHelp(screen, helpId);
        });
        RZMenu* menu = RZMenu::createWithItem(help);
        menu->setPosition({0, 0});
        menu->setTouchPriority(kPriority - 1);
        popup->addChild(menu);
    }
    screen.popups().show(popup, close);
}

void CrewPopups::showMemberSkills(RZNormalScene& screen, const Deck& crew,
                                  const CharacterDataDetail* helper) {
    SoundManager::playTapSE();
    showCrewSkills(screen, crew, helper);
}

void CrewPopups::showNeeded(RZNormalScene& screen, const std::string& needed) {
    screen.popups().show({.title = rzresource::deck_edit::ALERT,
                          .isWarning = true,
                          .rows = {16, needed},
                          .buttons = {Popup::ok()}});
}

void CrewPopups::showBoost(RZNormalScene& screen, const Boost& boost) {
    SoundManager::playTapSE();
    // A character without a boost still gets the popup, with an empty description.
    const auto* const found = CrewParts::findToldBoost(boost.event, boost.character.characterId);
    std::string description = found ? found->description : "";
    // The notice for helpers needs a boost that was found. A ticket coefficient of exactly 1 adds
    // nothing, so its line is left out.
    if (found && boost.isHelper) {
        description += helperNotice(boost.event, found->ticketCoefficient > 1);
    }
    const auto close = screen.popups().closing();
    screen.popups().show(
        SkillPopups::createBoostIconDetailPopup(rzresource::character_detail::EVENT_BOOST_TITLE,
                                                description, boost.isHelper, close, kPriority),
        close);
}
