#pragma once

#include <cstdint>
#include <vector>

namespace dawn {

class LayoutGroup;
class LayoutElement;

// Finds out whether sizes and places must be computed anew, so that everything that has a say in them can be a plain
// field.
class LayoutWatch {
public:
    static LayoutWatch& Get();

    void Add(LayoutGroup& group) { groups.push_back(&group); }
    void Add(LayoutElement& element) { elements.push_back(&element); }
    void Remove(LayoutGroup& group) { std::erase(groups, &group); }
    void Remove(LayoutElement& element) { std::erase(elements, &element); }
    bool HasChanged();

    uint32_t passes = 0;

private:
    std::vector<LayoutGroup*> groups;
    std::vector<LayoutElement*> elements;
};

}  // namespace dawn
