#pragma once

// Purchases that an earlier run left open. From the login on they are finished in the background,
// and the player hears how they end.
namespace RestoredPurchases {

void finish();

}  // namespace RestoredPurchases
