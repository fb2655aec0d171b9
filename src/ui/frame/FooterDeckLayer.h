#pragma once

#include <array>
#include <cstdint>
#include <optional>

#include "engine/Layer.h"

class FooterWindPin;

// The strip over the footer of a world map: the crew in use, a board for news, and the compass.
class FooterDeckLayer : public engine::Layer {
public:
    static constexpr int PLACES = 5;

    static FooterDeckLayer* create();

    bool init() override;

    FooterWindPin& getWindPin() const { return *m_windPin; }

    // The place of the member under a point on the screen; nothing where nobody stands.
    std::optional<int> findMember(const engine::Point& point) const;
    // The player's id of who stands there now; 0 for nobody.
    static uint64_t memberAt(int place);
    // Whose picture is there; also an empty place has one.
    static int characterAt(int place);

private:
    void addMembers();

    std::array<engine::Rect, PLACES> m_touchAreas;
    FooterWindPin* m_windPin = nullptr;  // a child
};
