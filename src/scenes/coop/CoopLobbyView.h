#pragma once

#include <functional>
#include <optional>

#include "data/coop/CoopLobby.h"
#include "engine/Layer.h"

namespace rzlayout {
class Layout;
}
class CoopHeader;
class CrewPager;
class QuestInfo;
class RZLabelTTF;
class RZMenuItemSprite;
class RZNormalScene;

// What is seen of a room for two: both players' crews, and who is ready.
class CoopLobbyView : public engine::Layer {
public:
    struct Taps {
        std::function<void()> back;
        std::function<void()> submit;
        std::function<void()> information;
        std::function<void()> copyPasscode;
        std::function<void(size_t page)> turned;
    };
    static CoopLobbyView* create(RZNormalScene& screen, const QuestInfo& quest,
                                 const CoopRoom& room, Taps taps);
    bool init(RZNormalScene& screen, const QuestInfo& quest, const CoopRoom& room, Taps taps);
    using Layer::init;

    // Draws what has changed.
    void show(const CoopLobby& lobby);
    // Whether the view is between two crews, or a finger is on one.
    bool isTurning() const;
    size_t getPage() const;

private:
    // What was shown last of the lobby, besides the partner's crew.
    struct Shown {
        CoopLobby::Phase phase = CoopLobby::Phase::Choosing;
        bool canSubmit = true;
        bool isGuestReady = false;
        bool operator==(const Shown&) const = default;
    };
    struct ShownPartner {
        int64_t userId = -1;
        int position = 0;
        bool hasCrews = false;
        bool operator==(const ShownPartner&) const = default;
    };

    void addCrews();
    void addSigns();
    void addButtons(const Taps& taps);
    void addPasscode(const std::string& passcode, const std::function<void()>& copy);
    void showPartner(const CoopRoom& room);
    void showCount(size_t page);

    const rzlayout::Layout& placeOf(bool isHost) const;

    bool m_isHost = false;
    std::function<void(size_t)> m_turned;
    std::optional<Shown> m_shown;
    ShownPartner m_shownPartner;
    // Children.
    CoopHeader* m_header = nullptr;
    CrewPager* m_crews = nullptr;
    engine::Node* m_arrows = nullptr;
    engine::Node* m_count = nullptr;
    engine::Node* m_partner = nullptr;
    engine::Node* m_preparing = nullptr;
    engine::Node* m_ready = nullptr;
    RZMenuItemSprite* m_submit = nullptr;
    RZLabelTTF* m_submitText = nullptr;
    engine::Node* m_submitShade = nullptr;
};
