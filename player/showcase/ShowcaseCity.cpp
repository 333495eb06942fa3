/*
 * Builds a city out of code, under one root object: ground with roads, a fixed table of buildings,
 * props on the blocks, people beside the roads and a parade outside. Blocks lie on a square grid,
 * and At turns a column and row into the middle of a block. Build notes the built blocks in taken,
 * which Waste reads to know where it may put ruins and plants, so the table has to come first. One
 * random generator feeds Waste and then People, so one more draw in the former shifts what
 * follows.
 */
#include "player/showcase/ShowcaseCity.h"

#include <array>

#include "engine/camera/Camera.h"
#include "engine/content/Assets.h"
#include "engine/graphics/ParticleSystem.h"
#include "engine/models/SolidModel.h"
#include "engine/models/figures/FigureModel.h"
#include "engine/models/ground/GroundModel.h"
#include "engine/motion/SceneTweens.h"
#include "engine/text/Format.h"

namespace dawn {

namespace {

constexpr float Block = 17;  // from one road's middle to the next
constexpr int Blocks = 4;    // on each side of the middle
constexpr float RoadWidth = 4.6f;

Vector3 At(float column, float row) { return {column * Block, 0, row * Block}; }

Handle<Sprite> Picture(const std::string& name) { return Assets::Get().Find<Sprite>(name); }

class City {
public:
    SceneObject& Build() {
        Ground();
        struct Module {
            float column, row;
            BuildingShape shape;
            Vector3 size;
            int tier;
            uint32_t walls, roof;
            const char* sign;
            float scaffolding = 0, damage = 0;
        };
        const Module modules[] = {
            {0, 0, BuildingShape::Generator, {13, 15, 13}, 3, 0x9A8F82, 0xB5482F, "⚡"},
            {1, 0, BuildingShape::Hall, {11, 7.5f, 9}, 3, 0xB59A78, 0xA8432F, "🍲"},
            {-1, 0, BuildingShape::Greenhouse, {11, 5, 11}, 3, 0x8FD6A0, 0x8FD6A0, "🌽"},
            {0, 1, BuildingShape::Hospital, {11, 8, 10}, 2, 0xE4E6E4, 0xB9C4C8, "🏥"},
            {0, -1, BuildingShape::Shelters, {10, 9, 9}, 3, 0xB5553C, 0x3F7F8F, "🛏️"},
            {1, 1, BuildingShape::WaterTower, {9, 13, 9}, 3, 0x4E95C4, 0x2F6F9C, "💧"},
            {-1, -1, BuildingShape::Pump, {11, 8, 9}, 2, 0x6E6A66, 0xC7772E, "🛢️"},
            {1, -1, BuildingShape::Workshop, {11, 8, 10}, 3, 0x9A6B45, 0x7A4A33, "🔧"},
            {-1, 1, BuildingShape::Watchtower, {8, 15, 8}, 3, 0x8C6D48, 0x5A6E3E, "🔭"},
            {2, 0, BuildingShape::Block, {10, 7, 10}, 3, 0xC2A86B, 0x9C7A33, "📦"},
            {0, 2, BuildingShape::Mast, {9, 17, 9}, 2, 0x6F7F95, 0x4E5E74, "📡"},
            {-2, 0, BuildingShape::Tents, {11, 3.4f, 11}, 3, 0xC9B88E, 0x8F9A6A, "⛺"},
            {0, -2, BuildingShape::Dome, {11, 7, 11}, 2, 0xB7AFA2, 0x7A5FA8, "🎪"},
            {2, 1, BuildingShape::Tanks, {11, 7, 11}, 4, 0x8D8F96, 0xB06A3A, "⛽"},
            {1, 2, BuildingShape::Hall, {11, 8, 9}, 2, 0xC7B299, 0x4F7A46, "🔫", 0.5f},
            {-2, -1, BuildingShape::Block, {9, 6, 9}, 1, 0x9B9184, 0x7F776B, "🏚️", 0, 0.8f},
            {-1, -2, BuildingShape::Site, {10, 2, 10}, 1, 0xA89F8C, 0x8A4B3A, "🔨"},
            {2, 2, BuildingShape::Keep, {14, 12, 14}, 3, 0xC9BFA8, 0xB5382B, "👑"},
        };
        for (const Module& m : modules) {
            taken.push_back({m.column, m.row});
            SceneObject& object = Add("module", At(m.column, m.row));
            object.Add<BuildingModel>([&](BuildingModel& model) {
                model.shape = m.shape;
                model.size = m.size;
                model.tier = m.tier;
                model.walls = Color::Hex(m.walls);
                model.roof = Color::Hex(m.roof);
                model.scaffolding = m.scaffolding;
                model.damage = m.damage;
                model.sign = Picture(m.sign);
            });
        }
        // Two above the top of the generator, which is 15 high. The next one rises near a corner
        // of the workshop, at {20.9, 10, -13.4}.
        Smoke(At(0, 0) + Vector3{0, 17, 0});
        Smoke(At(1, -1) + Vector3{3.9f, 10, 3.6f});
        Waste();
        People();
        Parade();
        return *root;
    }

private:
    SceneObject& Add(const char* name, Vector3 place) {
        SceneObject& object = SceneObject::Create(name, root.Get());
        object.SetPosition(place);
        return object;
    }

    void Ground() {
        GroundPlan plan;
        // This is 85, so the roads run on a little past the last blocks, whose outer side is at
        // 76.5.
        const float end = Block * (Blocks + 1);
        for (int i = -Blocks; i <= Blocks + 1; ++i) {
            // Lines between the blocks: i = -4 gives -76.5 and i = 5 gives 76.5, ten lines each
            // way for nine blocks.
            const float at = (static_cast<float>(i) - 0.5f) * Block;
            plan.roads.push_back({{{at, -end}, {at, end}}, RoadWidth});
            plan.roads.push_back({{{-end, at}, {end, at}}, RoadWidth});
        }
        // A generator of its own, so that changes here don't move the props and people that draw
        // from random.
        Random green(5);
        for (int x = -Blocks; x <= Blocks; ++x) {
            for (int z = -Blocks; z <= Blocks; ++z) {
                // Some 45 of 100 blocks get a patch, and the next draw makes about 8 in 10 of
                // these grass, the others soil.
                if (green.Float() > 0.45f) continue;
                plan.patches.push_back({{static_cast<float>(x) * Block, static_cast<float>(z) * Block},
                                        {11, 10},
                                        green.Float() < 0.8f ? GroundKind::Grass : GroundKind::Soil,
                                        true});
            }
        }
        root->Add<GroundModel>([&](GroundModel& ground) { ground.SetPlan(std::move(plan)); });
    }

    bool IsTaken(float x, float z) const {
        for (Vector2 place : taken) {
            if (place == Vector2{x, z}) return true;
        }
        return false;
    }

    void Plant(const char* glyph, Vector3 place, float height) {
        Add("prop", place).Add<PropModel>([&](PropModel& prop) {
            prop.picture = Picture(glyph);
            prop.size = {height * 0.7f, height, height * 0.7f};
        });
    }
    void Solid(PropShape shape, Vector3 place, Vector3 size, uint32_t color, int variant = 0, float turn = 0) {
        SceneObject& object = Add("prop", place);
        object.SetRotation(Quaternion::Euler({0, turn, 0}));
        object.Add<PropModel>([&](PropModel& prop) {
            prop.shape = shape;
            prop.size = size;
            prop.color = Color::Hex(color);
            prop.variant = variant;
        });
    }

    // The blocks that nobody has built on.
    void Waste() {
        for (int x = -Blocks; x <= Blocks; ++x) {
            for (int z = -Blocks; z <= Blocks; ++z) {
                const Vector3 middle = At(static_cast<float>(x), static_cast<float>(z));
                auto near = [&](float reach) {
                    return middle + Vector3{random.Float(-reach, reach), 0, random.Float(-reach, reach)};
                };
                if (IsTaken(static_cast<float>(x), static_cast<float>(z))) {
                    // 6.2 is the edge of the road: 8.5 from the middle of the block to the road's
                    // centre line, less half its width of 4.6.
                    Solid(PropShape::Lamp, middle + Vector3{-6.2f, 0, 6.2f}, {0.5f, 4.5f, 0.5f}, 0x55524E);
                    if (random.Float() < 0.6f) Plant("🌳", middle + Vector3{6.2f, 0, -5.8f}, 3.4f);
                    if (random.Float() < 0.5f) {
                        Solid(PropShape::Barrels, middle + Vector3{5.8f, 0, -3.4f}, {1.6f, 1.2f, 1.6f}, 0x4E7A94);
                    }
                    continue;
                }
                // Gives 0 to 3: a quarter ruins, a quarter containers, while 2 and 3 both go on to
                // the plants and rocks.
                const int kind = random.Int(0, 4);
                if (kind == 0) {
                    Solid(PropShape::Ruin, middle, {11, random.Float(4, 7), 10}, 0x83796C, random.Int(0, 5));
                    if (random.Float() < 0.5f) Fire(middle + Vector3{-1.5f, 0, -2});
                    continue;
                }
                if (kind == 1) {
                    const uint32_t colors[] = {0xC2502F, 0xC98A2B, 0x3F7F95};
                    for (int i = 0; i < 3; ++i) {
                        // They stand at -3.5, 0 and 3.5; being 2.6 wide, they leave 0.9 between
                        // them.
                        Solid(PropShape::Container, middle + Vector3{-3.5f + 3.5f * static_cast<float>(i), 0, 0},
                              {2.6f, 2.7f, 7}, colors[i]);
                    }
                    continue;
                }
                static constexpr std::array<std::pair<const char*, float>, 7> plants{
                    {{"🌳", 4.4f}, {"🌵", 3.4f}, {"🌲", 4.2f}, {"🌿", 2}, {"🪵", 1.8f}, {"🌾", 2.4f}, {"🌴", 4.6f}}};
                for (int i = 0; i < 6; ++i) {
                    const auto [glyph, height] = plants[static_cast<size_t>(random.Int(0, plants.size()))];
                    Plant(glyph, near(5.4f), height * random.Float(0.8f, 1.1f));
                }
                for (int i = 0; i < 2; ++i) {
                    const float size = random.Float(1.4f, 3);
                    Solid(PropShape::Rock, near(5), {size, size * 0.7f, size}, 0x958C80, random.Int(0, 9));
                }
            }
        }
    }

    void Smoke(Vector3 place) {
        Add("smoke", place).Add<ParticleSystem>([](ParticleSystem& smoke) {
            // 3 a second that live 4 seconds on average make about 12 puffs, and 15 at the most,
            // so the limit of 20 isn't met.
            smoke.rate = 3;
            smoke.lifetime = {3, 5};
            smoke.speed = {1, 1.7f};
            smoke.size = {1.4f, 2.2f};
            smoke.growth = 2.6f;
            smoke.most = 20;
            smoke.color = Color::Hex(0xD8D2CA, 0.4f);
        });
    }
    void Fire(Vector3 place) {
        Plant("🔥", place, 2.6f);
        Smoke(place + Vector3{0, 2, 0});
    }

    void People() {
        static constexpr std::array animals{"DogFace", "CowFace", "CamelFace", "CatFace", "HenFace"};
        for (int i = 0; i < 120; ++i) {
            // Every ninth is an animal. i % 2 picks the axis here and i % 4 the way below, so four
            // in a row take the four directions.
            const bool alongX = i % 2 == 0, isAnimal = i % 9 == 0;
            // The middle of a road: Int gives -4 to 3, and 3 becomes 3.5 * 17 = 59.5. The 2.5
            // added below is just more than half the road's width, 2.3, so figures walk along its
            // edge.
            const float line = (static_cast<float>(random.Int(-Blocks, Blocks)) + 0.5f) * Block;
            const float aside = line + (random.Float() < 0.5f ? 2.5f : -2.5f);
            const float from = random.Float(-Blocks, Blocks) * Block, way = (i % 4 < 2 ? 1.0f : -1.0f) * 40;
            const Vector3 start = alongX ? Vector3{from, 0, aside} : Vector3{aside, 0, from};
            const Vector3 end = start + (alongX ? Vector3{way, 0, 0} : Vector3{0, 0, way});
            SceneObject& object = Add("figure", start);
            object.LookAt(end);
            object.Add<FigureModel>([&](FigureModel& figure) {
                const int number = random.Int(1, 41);
                figure.picture = Picture(isAnimal ? animals[static_cast<size_t>(number) % animals.size()]
                                                  : Format("Survivor{0:00}Figure", number));
                if (i % 13 == 0 && !isAnimal) figure.carries = FigureTool::Box;
            });
            // 40 in 22 seconds is about 1.8 a second for people, and 40 in 40 is 1 for animals.
            MoveTo(&object, end, isAnimal ? 40 : 22).SetEase(Ease::Linear).Play(object.UntilDestroyed());
        }
    }

    // All heroes and all that they can do, on a square of their own.
    void Parade() {
        const auto everybody = Assets::Get().FindAll<FigureLook>();
        const auto* moves = Assets::Get().Find<Skeleton>("PersonSkeleton");
        int hero = 0, clip = 0;
        auto stand = [&](FigureLook* look, int column, float row) -> FigureModel& {
            // Columns run along {1.7, 0, -1.7} and rows along {-1, 0, -1}, at right angles to each
            // other and aslant to the city's grid. As the showcase's camera is turned by 45, the
            // figures of a row stand side by side on the screen.
            SceneObject& object = Add("figure", Parades + Vector3{static_cast<float>(column) * 1.7f - row, 0,
                                                                  -static_cast<float>(column) * 1.7f - row});
            object.SetRotation(Quaternion::Euler({0, 205, 0}));
            FigureModel& figure = object.Add<FigureModel>();
            figure.picture = look;
            return figure;
        };
        for (FigureLook* figure : everybody) {
            // Only looks with seed 0 stand here, eight to a row. The comma raises hero after stand
            // has used it: number 9 gets column -3 and row -6.4.
            if (figure->seed == 0) stand(figure, hero % 8 - 4, 2.6f * static_cast<float>(hero / 8) - 9), ++hero;
        }
        for (const Motion& motion : moves->clips) {
            // Goes in steps of 5 through the first 33 looks, which have to exist; as 5 and 33
            // share no factor, 33 clips in a row wear different looks. These rows start at 6,
            // those of the heroes at -9.
            stand(everybody[static_cast<size_t>(clip * 5) % 33], clip % 8 - 4, 2.6f * static_cast<float>(clip / 8) + 6)
                .Play(motion.name, motion.loop);
            ++clip;
        }
    }

    Handle<SceneObject> root = &SceneObject::Create("city");
    std::vector<Vector2> taken;
    // A fixed seed gives the same city each time, without which drawing times couldn't be
    // compared.
    Random random{42};
};

}  // namespace

// Well outside the roads, which end at 85. The declaration in the header gives this const external
// linkage, so the header has to be included here.
const Vector3 Parades{150, 0, -150};

// The City is gone after this line; root is only a handle, and the objects stay in the scene.
SceneObject& BuildShowcaseCity() { return City().Build(); }

}  // namespace dawn
