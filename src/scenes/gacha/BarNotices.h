#pragma once

class RZNormalScene;

// What the bar tells by itself when it opens: of the shop, and of medals that expire soon.
namespace BarNotices {

void show(RZNormalScene& bar);

}  // namespace BarNotices
