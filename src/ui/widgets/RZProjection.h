#pragma once

#include "engine/Director.h"
#include "engine/Node.h"

// Chooses the projection for all that is drawn from here on, until another such node comes.
class RZProjection : public engine::Node {
public:
    static RZProjection* create(engine::Projection projection) {
        return engine::make<RZProjection>(projection);
    }
    bool init(engine::Projection projection) {
        m_projection = projection;
        return true;
    }
    using Node::init;

    void visit() override {
        engine::Director::instance().setProjection(m_projection);
        Node::visit();
    }

private:
    engine::Projection m_projection = engine::Projection::Flat;
};
