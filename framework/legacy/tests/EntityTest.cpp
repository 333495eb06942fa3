/*
 * Checks that entities are made from blueprints, saved inside another record or as a file, and
 * refused when damaged. Small classes take the numbers of the review feature, and their controller
 * logs its calls in a string, which shows when it is created and ended and with what state. The
 * expected bytes are spelled out, so a change of the saved layout shows up here.
 */
#include "framework/core/TypeAlias.h"
#include "framework/legacy/LegacyEntity.h"

#include <gtest/gtest.h>

#include <cstring>

#include "engine/base/Fields.h"
#include "engine/content/Assets.h"
#include "engine/frame/Frame.h"
#include "engine/system/Files.h"
#include "framework/core/ServicesRegistry.h"
#include "framework/core/VersionsController.h"

namespace dawn::utilities {

struct ReviewSettings : Component {
    int goodRating = 4;
    void Describe(Fields& fields) override { FIELDS(goodRating); }
};

struct ReviewStatus : EntityComponent {
    int cooldown = 5;
    void Save(SaveStream& s) override { s(cooldown); }
    void Describe(Fields& fields) override { FIELDS(cooldown); }
};

struct ShownStatus : EntityComponent {
    bool alreadyShown = false;
    void Save(SaveStream& s) override { s(alreadyShown); }
};

// Shared by all ReviewControllers, and emptied by the fixture and wherever a test starts logging
// anew.
std::string calls;

struct ReviewController : EntityController {
    void OnCreate() override {
        // The log shows the state found at creation: 2 from the Review blueprint, 5 when Plain has
        // none and a default is added, 7 from a save.
        status = &GetEntity().GetOrAddComponent<ReviewStatus>();
        calls += "create " + std::to_string(status->cooldown) + ", ";
    }
    void OnDestroy() override { calls += "destroy, "; }
    ReviewStatus* status = nullptr;
};

// As a component of the current generation holds one.
struct Holder : Object, IBinarySerializable {
    std::shared_ptr<Entity> review;
    void Save(SaveStream& s) override { SaveObject(s, review); }
};

struct OldEntityTest : testing::Test {
    Frame frame;
    Lifetime life;
    VersionsController versions{"0.26.3"};

    OldEntityTest() {
        calls.clear();
        dawn::ServicesRegistry::Register(life, versions);
        Types& types = Types::Get();
        types.Clear();
        RegisterLegacy(types);
        types.Add<Holder>(45028, "GameInstanceStatus");
        AddClass<ReviewController>(types, ClassID::InAppReviewController);
        AddClass<ReviewStatus>(types, ClassID::InAppReviewStatus);
        AddClass<ShownStatus>(types, ClassID::QuillonInAppReviewStatus);
        types.Add<ReviewSettings>();
        Assets::Get().AddText("review.json5", R"({ "utilities.EntityBlueprint": {
            Review: { controller: "InAppReviewController",
                      components: [{ class: "utilities.ReviewSettings", goodRating: 3 },
                                   { class: "utilities.ReviewStatus", cooldown: 2 }] },
            Plain: { controller: "InAppReviewController" },
        } })");
    }
    ~OldEntityTest() { Types::Get().Clear(); }

    static std::shared_ptr<Entity> Generate(const char* blueprint) {
        return Assets::Get().Find<EntityBlueprint>(blueprint)->Generate();
    }
};

TEST_F(OldEntityTest, IsMadeFromItsBlueprint) {
    auto entity = Generate("Review");
    EXPECT_EQ(entity->GetBlueprintComponent<ReviewSettings>()->goodRating, 3);
    entity->GetController<ReviewController>()->status->cooldown = 9;
    auto other = Generate("Review");
    EXPECT_EQ(other->GetComponent<ReviewStatus>()->cooldown, 2) << "each has a state of its own";
    EXPECT_EQ(other->GetComponent<ShownStatus>(), nullptr);
    // The other entity is still alive at the check, so only one destroy is logged.
    entity = nullptr;
    EXPECT_EQ(calls, "create 2, create 2, destroy, ");
}

TEST_F(OldEntityTest, IsSavedInsideAnotherRecord) {
    Holder holder;
    holder.review = Generate("Plain");
    holder.review->GetComponent<ReviewStatus>()->cooldown = 7;
    holder.review->GetOrAddComponent<ShownStatus>().alreadyShown = true;
    calls.clear();

    const auto bytes = SaveStream::GetBytes({&holder});
    const int32_t id = Assets::Get().Find<EntityBlueprint>("Plain")->Id();
    // After the 12 bytes in front come Entity's number -899, the blueprint's id, the count 2, then
    // -887 with 7 and -886 with a single byte for the bool. The length 17 is given because the
    // text holds zero bytes.
    const std::string expected = std::string("\x7D\xFC\xFF\xFF") + std::string(reinterpret_cast<const char*>(&id), 4) +
                                 std::string("\2\0\0\0\x89\xFC\xFF\xFF\7\0\0\0\x8A\xFC\xFF\xFF\1", 17);
    EXPECT_EQ(std::string(bytes.begin() + 12, bytes.end()), expected);

    auto [loaded] = SaveStream::LoadFromBytes<Holder>(bytes);
    // One creation, with 7 rather than the default 5: the components were read before the
    // controller was made.
    EXPECT_EQ(calls, "create 7, ");
    EXPECT_TRUE(loaded->review->GetComponent<ShownStatus>()->alreadyShown);
    EXPECT_EQ(SaveStream::GetBytes({loaded.get()}), bytes);
    // A save that fails half-way leaves no controller behind.
    calls.clear();
    // Without its last byte the bool is missing, so reading stops before CreateController.
    const auto cut = decltype(SaveStream::GetBytes({}))(bytes.begin(), bytes.end() - 1);
    EXPECT_THROW(SaveStream::LoadFromBytes<Holder>(cut), EndOfData);
    EXPECT_EQ(calls, "");
}

TEST_F(OldEntityTest, IsAFileOfItsOwn) {
    const std::string path = testing::TempDir() + "review.bin";
    auto entity = Generate("Plain");
    entity->GetComponent<ReviewStatus>()->cooldown = 7;
    ASSERT_TRUE(SerializeToFile(path, entity));
    const std::string bytes = *ReadFile(path);
    // 0xFC7C is the lower half of -900, the number of SerializationContext.
    EXPECT_EQ(bytes.substr(0, 4), "\x7C\xFC\xFF\xFF");
    EXPECT_EQ(As<Entity>(DeserializeFromFile(path))->GetComponent<ReviewStatus>()->cooldown, 7);
    // Up to 7 bytes the header is cut short, from 8 on the object. An empty file raises too,
    // unlike one that does not exist, which gives null.
    for (size_t length = 0; length < bytes.size(); ++length) {
        ASSERT_TRUE(ReplaceFile(path, bytes.substr(0, length)));
        EXPECT_THROW(DeserializeFromFile(path), Error) << length;
    }
    DeleteFile(path);
    EXPECT_EQ(DeserializeFromFile(path), nullptr);
}

TEST_F(OldEntityTest, DamagedRecordsAreRefused) {
    Holder holder;
    EXPECT_THROW(SaveStream::GetBytes({&holder}), SerializationError) << "there is nothing to save";
    holder.review = Generate("Plain");
    auto load = [bytes = SaveStream::GetBytes({&holder})](int32_t id) mutable {
        // Overwrites Entity's number, the first after the 12 bytes in front. The captured bytes
        // stay changed from one call to the next.
        std::memcpy(&bytes[12], &id, sizeof id);
        SaveStream::LoadFromBytes<Holder>(bytes);
    };
    // 20001 is out of range, 64637 would find Entity if only its lower half were looked at, and
    // -892 is in range but has no class added.
    for (int32_t unknown : {20001, 64637, -892}) EXPECT_THROW(load(unknown), SerializationError) << unknown;
    // The object is made and read as what it is, and then fails the cast to Entity.
    EXPECT_THROW(load(static_cast<int32_t>(ClassID::InAppReviewStatus)), Error) << "not an entity";
    EXPECT_NO_THROW(load(static_cast<int32_t>(ClassID::Entity)));
}

}  // namespace dawn::utilities
