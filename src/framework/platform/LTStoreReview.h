#pragma once

namespace lussetBase::payment {

// The store's own review dialog, which this platform doesn't offer.
class LTStoreReview {
public:
    static bool is_support_store_review_alert() { return false; }
    static void show_store_review_alert() {}
};

}  // namespace lussetBase::payment
