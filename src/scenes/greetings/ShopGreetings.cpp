/*
 * Recommends goods one window at a time, where closing one window opens the next.
 */
#include "scenes/greetings/ShopGreetings.h"

#include "data/shop/RecommendedGoods.h"
#include "scenes/greetings/Greetings.h"
#include "scenes/shop/ConfirmAgeScene.h"
#include "scenes/shop/GoodsWindow.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/widgets/RZPopupWindow.h"

namespace {

void show(Greetings& queue, const std::vector<ShopGoods>& goods, size_t index) {
    // Ends the chain: with 3 goods, index 3 opens nothing and the queue goes on.
    if (index >= goods.size()) {
        return;
    }
    const auto close = queue.closing([&queue, goods, index] { show(queue, goods, index + 1); });
    // Deciding for an item leads to the age check and not to the next index, so the remaining
    // goods are dropped.
    const GoodsWindow window{
        .kind = GoodsWindow::Kind::Recommended,
        .close = close,
        .decide = queue.closing(
            [&queue, id = goods[index].id] { queue.sendTo(new ConfirmAgeScene(id)); }),
        .look = [&queue](const ShopGift& gift) { openGift(queue.getScreen(), gift); }};
    queue.getScreen().popups().show(window.create(goods[index], ScreenPopups::BUTTON_PRIORITY),
                                    close);
}

}  // namespace

bool hasRecommendedGoods() {
    return !RecommendedGoods::getInstance().all().empty();
}

void recommendGoods(Greetings& queue) {
    // A copy, because the shared list is cleared before the first window opens. The goods are thus
    // recommended only once.
    const auto goods = RecommendedGoods::getInstance().all();
    RecommendedGoods::getInstance().clear();
    show(queue, goods, 0);
}
