#pragma once

#include "data/social/Alliance.h"
#include "ui/social/PlateRow.h"

// An alliance in a list.
class AllianceRow : public PlateRow {
public:
    static constexpr engine::Size SIZE{294, 59};

    // Marked when the player has asked it to take him in.
    static AllianceRow* create(const AllianceLine& alliance, bool isRequested);

private:
    void fill(const AllianceLine& alliance, bool isRequested);
    engine::Sprite* addPlate(const char* fileName, const engine::Point& place);
};
