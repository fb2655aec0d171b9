#pragma once

#include "engine/Director.h"
#include "engine/Matrix.h"

// Looks over the sea from behind the ship. The sea lies flat, with the way ahead as its y.
class SeaCamera : public engine::ProjectionDelegate {
public:
    // A point of the sea as it is seen, in points of the screen.
    struct Sight {
        engine::Point place;
        bool isAhead = false;  // else it lies behind the camera
    };

    SeaCamera();

    // The bob of the waves lifts the ship.
    void follow(const engine::Point& ship, float bob);
    Sight look(const engine::Point& point) const;
    // How things fade at the horizon and below the screen, from 0 to 255, by the height at which
    // they are seen. Solid ones do it at the very ends only.
    static uint8_t getOpacity(float height, bool isSolid = false);
    // What stands up from the sea leans towards the eye.
    static engine::Matrix getStand(float scale = 1);

    void updateProjection() override;

private:
    engine::Matrix m_projection;
    engine::Matrix m_view;
};
