#pragma once

#include <functional>
#include <vector>

#include "engine/Geometry.h"
#include "engine/Layer.h"
#include "ui/layout/Layout.h"

// A crew, or a party, among others in a CrewPager. It is built once it comes near.
class CrewPage : public engine::Layer {
public:
    bool isBuilt() const { return m_isBuilt; }
    void buildOnce();
    // After somebody has changed.
    virtual void refresh() {}
    // Hides the members while they are reordered over the page.
    virtual void setMembersVisible(bool isVisible) {}

    // What shows a skill of the whole crew, from back to front: lessons point at it.
    enum class Skill { Captain, Crew };
    virtual std::vector<engine::Node*> findSkill(Skill skill) const { return {}; }

    // A part of the page that answers to touches, by its place on the screen.
    struct Area {
        engine::Rect rect;
        std::function<void()> tap = {};
        // The finger rests on it.
        std::function<void()> hold = {};
        // While it is down.
        std::function<void(bool isDown)> press = {};
    };
    // The area at that place on the screen; null for none.
    const Area* find(const engine::Point& point) const;

protected:
    virtual void build() = 0;
    // That place on the screen as the areas count it: the same for a page that stands in a pager.
    virtual engine::Point toOwnPlace(const engine::Point& point) const { return point; }
    // A picture that gives way under the finger, within an area of its own.
    void addPushButton(const rzlayout::Layout& picture, const rzlayout::Layout& place,
                       std::function<void()> tap);

    std::vector<Area> m_areas;

private:
    bool m_isBuilt = false;
};
