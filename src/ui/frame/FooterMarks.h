#pragma once

#include <map>

#include "data/gacha/GashaOffer.h"
#include "engine/Node.h"
#include "ui/frame/HeaderType.h"

namespace engine {
class Sprite;
}
namespace rzlayout {
class Layout;
}
class FooterMenu;

enum FOOTER_MENU_KEY : int {
    FOOTER_MENU_NONE = 0,
    FOOTER_MENU_ADVENTURE = 2,
    FOOTER_MENU_CHARACTER = 3,
    FOOTER_MENU_GASHA = 4,
    FOOTER_MENU_HOME = 5,
    FOOTER_MENU_ARENA = 6,
};
using FooterButtons = std::map<FOOTER_MENU_KEY, engine::Sprite*>;

// What the footer's buttons carry to say that something waits behind them: running events, offers,
// mail, counts of what is new.
class FooterMarks {
public:
    explicit FooterMarks(FooterMenu& footer) : m_footer(footer) {}

    void build(const FooterButtons& buttons, HEADER_TYPE headerType);
    // Renews the marks that change while the footer is there.
    void update();

    GashaOffer getGashaOffer() const { return m_gashaOffer; }
    bool isFestivalGashaHeld() const { return m_isFestivalGashaHeld; }

    // Called after the server has told which parts of the game are open.
    void refreshArenaEvent();
    void refreshChat();

    void setDimmed(bool isDimmed);
    // Hidden while the button's own highlight plays in their place.
    void setGashaAnimationsVisible(bool isVisible);
    void setMapGameAnimationsVisible(bool isVisible);
    void setVinclaAttentionMarkVisible(bool isVisible);

private:
    // Each has one place on its button.
    enum Mark {
        MARK_MAP_GAME,
        MARK_LEAGUE,
        MARK_AUTO_VOYAGE,
        MARK_VINCLA,
        MARK_VINCLA_CALL,
        MARK_COOP,
        MARK_FEAST,
        MARK_SKILL_CAMPAIGN,
        MARK_NEW_CHARACTERS,
        MARK_FESTIVAL_GASHA,
        MARK_GASHA_OFFER,
        MARK_FRIEND_GASHA,
        MARK_MEDALS,
        MARK_MAIL,
        MARK_CHAT,
        MARK_ARENA_WIN,
        MARK_GRAND_PARTY,
        MARK_ASSAULT_RUMBLE,
        MARK_COUNT,
    };
    struct Place;
    static const Place& placeOf(Mark mark);

    engine::Node* buttonOf(Mark mark) const;
    // Takes the place of the one before; null only removes that.
    void set(Mark mark, engine::Node* node);
    void setAnimation(Mark mark, const std::string& file, int loops = 0);
    void setPicture(Mark mark, const rzlayout::Layout& layout);
    void setBadge(Mark mark, int count, const rzlayout::Layout& layout);
    engine::Point pointOn(Mark mark, const rzlayout::Layout& layout) const;
    void setVisible(Mark mark, bool isVisible);

    void addAdventureEvent(HEADER_TYPE headerType);
    void addAdventureNews(HEADER_TYPE headerType);
    bool addLeague();
    void addCharacters();
    void addSkillCampaign(int newCount);
    void addGashas();
    void addGashaTime();
    void addMessages();

    FooterMenu& m_footer;
    FooterButtons m_buttons;
    engine::Ref<engine::Node> m_marks[MARK_COUNT];
    GashaOffer m_gashaOffer = GashaOffer::None;
    bool m_isFestivalGashaHeld = false;
    bool m_isVoyageRunning = false;
    // Captions with the time that is left; they lie on the footer.
    engine::Ref<engine::Node> m_gashaTime;
    engine::Ref<engine::Node> m_campaignTime;
    engine::Ref<engine::Node> m_campaignBadge;
};
