#pragma once

#include "db/master/MstAreaMapObject.h"

// Things that stand on area maps.
class MstAreaMapObjectModel : public masterdb4::MstAreaMapObject {
public:
    using MstAreaMapObject::MstAreaMapObject;

    // The events that belong to two of these things.
    static int getColosseumEventId() { return 710001; }
    static int getEventOpenEventId() { return 30000001; }
};
