#include "engine/base/CopyFields.h"

#include <gtest/gtest.h>

#include "engine/base/Fields.h"
#include "engine/base/Types.h"

namespace dawn {
namespace {

struct Node : Object {
    void Describe(Fields& fields) override { FIELDS(color, next, byName); }
    Color color;
    std::shared_ptr<Node> next;
    OrderedMap<std::string, std::vector<std::shared_ptr<Node>>> byName;
    int secret = 0;  // not described
};

struct Part : Mortal {
    void Describe(Fields& fields) override { FIELDS(friends); }
    std::vector<Handle<Part>> friends;
};

TEST(CopyFields, CopiesEachObjectOnceAlsoInCircles) {
    Types::Get().Clear();
    Types::Get().Add<Node>();
    auto first = std::make_shared<Node>(), second = std::make_shared<Node>();
    first->color = {0.123f, 0, 0, 1};
    first->secret = 5;
    first->next = second;
    second->next = first;
    first->byName = {{"both", {first, second}}};

    std::shared_ptr<Node> copy = CopyOf(*first);
    EXPECT_EQ(copy->color, first->color);
    EXPECT_EQ(copy->secret, 0);
    EXPECT_NE(copy->next, second);
    EXPECT_EQ(copy->next->next, copy);
    EXPECT_EQ(*copy->byName.Find("both"), (std::vector{copy, copy->next}));
    EXPECT_EQ(CopyOf(*first, {.shareObjects = true})->next, second);

    second->next = copy->next->next = nullptr;
    first->byName.Clear();
    copy->byName.Clear();
    Types::Get().Clear();
}

TEST(CopyFields, LinksInsideACopiedTreeCanLeadIntoTheCopy) {
    Part inside, outside, original, copy, copyOfInside;
    original.friends = {&inside, &outside, nullptr};
    CopyFields(original, copy, {.link = [&](Mortal* old) { return old == &inside ? &copyOfInside : old; }});
    EXPECT_EQ(copy.friends, (std::vector<Handle<Part>>{&copyOfInside, &outside, nullptr}));
    EXPECT_THROW(CopyFields(original, *std::make_shared<Node>()), ArgumentError);
}

}  // namespace
}  // namespace dawn
