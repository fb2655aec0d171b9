/*
 * Builds a label of digits from the struct's fields and hangs it under the parent, with place and
 * alignment reckoned from the origin, so that they fit the parent's own coordinates.
 */
#include "ui/arena/ArenaNumber.h"

#include "text/Resource.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/Layout.h"

RZLabelAtlas* ArenaNumber::addTo(engine::Node* parent) const {
    RZLabelAtlas* label =
        RZLabelAtlas::create(text, look.fontType.current(), RZLabelTTF::getColorFromPattern(color));
    if (label) {
        label->setPosition(place.getPointChangeOrigin(origin));
        label->setAlignment(place.getRelativeCoordinateRect(origin), alignment);
        parent->addChild(label);
    }
    return label;
}
