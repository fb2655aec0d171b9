#pragma once

#include "engine/ColorLayer.h"

namespace lussetBase {

// Base of what fills a screen. The application tells the running one when it loses the screen and
// when it gets it back.
class LTSceneBaseLayer : public engine::ColorLayer {
public:
    virtual void callBackForApplicationDidEnterBackground() {}
    virtual void callBackForApplicationWillEnterForeground() {}
};

}  // namespace lussetBase
