#pragma once

#include "engine/Node.h"

class RZLabelAtlas;
namespace rzlayout {
class Layout;
}
namespace rzresource {
struct StringResource;
}

// The two kinds of parts that raise and modify ships.
struct ShipPartsKind {
    const rzlayout::Layout& frame;
    const rzlayout::Layout& number;
    const char* icon;
    const rzresource::StringResource& name;
    int (*getStock)();

    static constexpr int MOST = 99'999;
    static const ShipPartsKind NORMAL;
    static const ShipPartsKind SUPER;
    // As screens show it.
    int getShownStock() const;
};

// How many parts the player has, in the corner of the screen.
class ShipPartsStock : public engine::Node {
public:
    static ShipPartsStock* create();
    bool init() override;

    void refresh();
    // The player isn't told of so many yet.
    void holdBack(int parts);

private:
    int m_heldBack = 0;
    RZLabelAtlas* m_numbers[2] = {};  // children
};
