package jp.co.wenara.lusset.lib;

import java.util.Map;
import java.util.TreeMap;
import jp.co.wenara.phone.Device;

/**
 * The store. The setting "store" makes it sell, refuse, defer, stay silent, vanish with its window
 * or keep what it sold from being consumed; what was bought is owned until then.
 */
final class LTPaymentBridge {
    private static final int REFUSED = 1;
    private static final int DEFERRED = 2;
    private static final LTPaymentBridge bridge = new LTPaymentBridge();

    /** Tokens of the owned purchases by product. */
    private final Map<String, String> owned = new TreeMap<>();
    /** How often each product was paid for: each payment has a token of its own. */
    private final Map<String, Integer> sold = new TreeMap<>();

    private LTPaymentBridge() {}

    static LTPaymentBridge getBridge() {
        return bridge;
    }

    boolean isAvailablePayment() {
        return !is("refuse");
    }

    void requestPaymentDetails(String[] products) {
        if (is("silent")) {
            return;
        }
        if (is("refuse")) {
            nativeCallbackFuncForDidFailLoadingProductList(REFUSED, "the store is closed");
            return;
        }
        for (String product : products) {
            boolean isKnown = !product.startsWith("unknown");
            int price = price(product);
            nativeCallbackFuncForLoadProduct(
                    product,
                    isKnown,
                    "JPY",
                    String.valueOf(price),
                    "¥" + price,
                    product,
                    "A sample product",
                    price);
        }
        nativeCallbackFuncForDidFinishLoadingProductList();
    }

    void requestPayment(long request, String product, int quantity) {
        Device.note("buy", product, quantity);
        if (is("silent") || is("vanish")) {
            return;
        }
        if (is("refuse")) {
            nativeCallbackFuncForDidFailPurchaseProduct(request, product, REFUSED, "refused");
        } else if (is("defer")) {
            nativeCallbackFuncForDidDeferredPurchaseProduct(request, product, DEFERRED, "deferred");
        } else {
            String token = "token-" + product + "-" + sold.merge(product, 1, Integer::sum) + ".";
            owned.put(product, token);
            nativeCallbackFuncForDidFinishPurchaseProduct(
                    request, product, receipt(product, token), signature(product));
        }
    }

    void requestPurchases() {
        if (is("silent")) {
            return;
        }
        if (is("refuse")) {
            nativeCallbackFuncForDidFailLoadingPurchaseList(REFUSED, "the store is closed");
            return;
        }
        owned.forEach(
                (product, token) ->
                        nativeCallbackFuncForLoadPurchase(product, token, signature(product)));
        nativeCallbackFuncForDidFinishLoadingPurchaseList();
    }

    void consumePurchase(long request, String token) {
        if (is("silent")) {
            return;
        }
        for (Map.Entry<String, String> purchase : owned.entrySet()) {
            if (!is("keep") && purchase.getValue().equals(token)) {
                String product = purchase.getKey();
                owned.remove(product);
                nativeCallbackFuncForDidFinishConsumePurchase(
                        request, product, receipt(product, token), signature(product));
                return;
            }
        }
        nativeCallbackFuncForDidFailConsumePurchase(request, REFUSED, "not owned");
    }

    void requestBillingConfig() {
        if (is("silent")) {
            return;
        }
        if (is("refuse")) {
            nativeCallbackFuncForDidFailLoadBillingConfig(REFUSED, "the store is closed");
        } else {
            nativeCallbackFuncForDidFinishLoadBillingConfig(Device.get("country", "JP"));
        }
    }

    /** "pack_980" costs 980 yen; what names no price, 120. */
    private static int price(String product) {
        String end = product.substring(product.lastIndexOf('_') + 1);
        return end.matches("[0-9]+") ? Integer.parseInt(end) : 120;
    }

    private static boolean is(String mood) {
        return Device.get("store", "sell").equals(mood);
    }

    private static String receipt(String product, String token) {
        return "{\"productId\":\"" + product + "\",\"token\":\"" + token + "\"}";
    }

    private static String signature(String product) {
        return "signature-" + product;
    }

    private static native void nativeCallbackFuncForLoadProduct(
            String product,
            boolean isValid,
            String currency,
            String price,
            String displayPrice,
            String title,
            String description,
            float amount);

    private static native void nativeCallbackFuncForDidFinishLoadingProductList();

    private static native void nativeCallbackFuncForDidFailLoadingProductList(
            int code, String message);

    private static native void nativeCallbackFuncForDidFinishPurchaseProduct(
            long request, String product, String purchaseData, String signature);

    private static native void nativeCallbackFuncForDidFailPurchaseProduct(
            long request, String product, int code, String message);

    private static native void nativeCallbackFuncForDidDeferredPurchaseProduct(
            long request, String product, int code, String message);

    private static native void nativeCallbackFuncForLoadPurchase(
            String product, String token, String signature);

    private static native void nativeCallbackFuncForDidFinishLoadingPurchaseList();

    private static native void nativeCallbackFuncForDidFailLoadingPurchaseList(
            int code, String message);

    private static native void nativeCallbackFuncForDidFinishConsumePurchase(
            long request, String product, String purchaseData, String signature);

    private static native void nativeCallbackFuncForDidFailConsumePurchase(
            long request, int code, String message);

    private static native void nativeCallbackFuncForDidFinishLoadBillingConfig(String config);

    private static native void nativeCallbackFuncForDidFailLoadBillingConfig(
            int code, String message);
}
