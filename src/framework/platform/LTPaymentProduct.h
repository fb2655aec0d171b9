#pragma once

#include <memory>
#include <string>
#include <vector>

namespace lussetBase::payment {

// A product of the phone's store.
class LTPaymentProduct {
public:
    explicit LTPaymentProduct(std::string productIdentifier)
        : m_productIdentifier(std::move(productIdentifier)) {}
    virtual ~LTPaymentProduct() = default;

    const std::string& productIdentifier() const { return m_productIdentifier; }
    const std::string& localizedTitle() const { return m_localizedTitle; }
    void setLocalizedTitle(std::string title) { m_localizedTitle = std::move(title); }
    const std::string& localizedDescription() const { return m_localizedDescription; }
    void setLocalizedDescription(std::string text) { m_localizedDescription = std::move(text); }

    float price() const { return m_price; }
    void setPrice(float price) { m_price = price; }
    // Three letters.
    const std::string& currencyCode() const { return m_currencyCode; }
    void setCurrencyCode(const std::string& code) { m_currencyCode = code.substr(0, 3); }
    // The price as the store writes it, and as the player reads it.
    const std::string& priceString() const { return m_priceString; }
    void setPriceString(std::string text) { m_priceString = std::move(text); }
    const std::string& displayPrice() const { return m_displayPrice; }
    void setDisplayPrice(std::string text) { m_displayPrice = std::move(text); }

    int quantity() const { return 0; }
    // Whether the store knows the product.
    bool isValid() const { return m_isValid; }
    void setValid(bool isValid) { m_isValid = isValid; }

private:
    std::string m_productIdentifier;
    std::string m_localizedTitle;
    std::string m_localizedDescription;
    float m_price = 0;
    std::string m_currencyCode;
    std::string m_priceString;
    std::string m_displayPrice;
    bool m_isValid = false;
};

// A purchase that the player owns until it is consumed.
class LTPaymentProductIAB : public LTPaymentProduct {
public:
    using LTPaymentProduct::LTPaymentProduct;

    // What the store needs to consume it. Each payment has its own, which its receipt contains.
    const std::string& token() const { return m_token; }
    void setToken(std::string token) { m_token = std::move(token); }
    const std::string& signature() const { return m_signature; }
    void setSignature(std::string signature) { m_signature = std::move(signature); }

private:
    std::string m_token;
    std::string m_signature;
};

// Empty for a product that isn't owned.
inline std::string tokenOf(const LTPaymentProduct& product) {
    const auto* const owned = dynamic_cast<const LTPaymentProductIAB*>(&product);
    return owned ? owned->token() : "";
}

// Whoever keeps a product may do so beyond the next answer of the store.
using LTPaymentProducts = std::vector<std::shared_ptr<LTPaymentProduct>>;

}  // namespace lussetBase::payment
