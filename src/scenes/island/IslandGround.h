#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <vector>

#include "engine/Node.h"
#include "ui/scroll/ScrolledTaps.h"

class LTScrollView;
struct FacilityData;

// The island with its facilities, which scrolls to both sides.
class IslandGround : public engine::Node {
public:
    using Tapped = std::function<void(int64_t facilityId)>;
    static IslandGround* create(Tapped tapped);
    bool init(Tapped tapped);
    using Node::init;

    // Makes all facilities and their marks anew.
    void refresh();
    engine::Node* findFacility(int64_t facilityId) const;
    // A facility that he has looked at is no longer new.
    static void forgetNew(int64_t facilityId);

    void update(float dt) override;

private:
    // Adds to "taps" what can be tapped beside the facility itself, such as its bubble.
    engine::Node* createFacility(const FacilityData& facility, const std::function<void()>& tap,
                                 std::vector<ScrolledTaps::Area>& taps) const;

    Tapped m_tapped;
    std::map<int64_t, engine::Node*> m_facilities;
    // Children.
    LTScrollView* m_view = nullptr;
    engine::Node* m_left = nullptr;
    engine::Node* m_right = nullptr;
};
