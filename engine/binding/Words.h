#pragma once

#include <initializer_list>
#include <string>
#include <string_view>
#include <vector>

namespace dawn {

// The words of a class's or a field's name, from which the interface guesses how a thing should look: "buyButton" is
// "buy" and "button".
class Words {
public:
    Words() = default;
    explicit Words(std::string_view name);

    bool Has(std::initializer_list<std::string_view> any) const;
    std::string_view First() const { return all.empty() ? std::string_view() : all.front(); }
    std::string_view Last() const { return all.empty() ? std::string_view() : all.back(); }
    bool EndsWith(std::initializer_list<std::string_view> any) const;
    size_t Count() const { return all.size(); }
    auto begin() const { return all.begin(); }
    auto end() const { return all.end(); }

    // Leaves out the words that say what kind of widget it is: "cancelButton" and "cancelText" both give "cancel".
    std::string Subject() const;
    // "Restore purchase"
    std::string Readable() const;
    // "restorePurchase"
    std::string Key() const;

private:
    std::vector<std::string> all;
};

}  // namespace dawn
