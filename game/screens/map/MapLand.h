#pragma once

#include "engine/camera/Camera.h"
#include "engine/models/ground/GroundMark.h"
#include "engine/templates/Template.h"
#include "game/city/CityLandscape.h"
#include "game/city/TakenGround.h"

namespace dawn {

// The country between the cities, as one sees it on the map: each city in its own land, the road that leads from one to
// the next, the truck on it, and camps around. It lies far from all cities, and has a camera of its own.
//
// On the map one looks along the road: `x` in content is how far to the right of it something lies, `y` how far along
// it.
class MapLand : public CityLandscape {
public:
    struct City {
        Handle<Template> city;
        Handle<Landscape> land;
        Vector2 at;
        std::vector<Vector2> road;               // the way from the edge of the city before to that of this one
        std::vector<GroundPlan::Patch> grounds;  // their shape is how one knows the city; they are seen from its middle
        void Describe(Fields& fields);
    };
    std::vector<City> cities;              // in the order in which they are played
    std::vector<Vector2> camps;            // places where there may be a camp, seen from a city
    Handle<Template> truck, raid;          // `raid` is what one sees of a raid at the camp
    std::vector<Handle<Sprite>> greenery;  // grows around cities that are done
    Handle<dawn::Camera> camera;
    float width = 110;  // how many metres can be seen across the map

    // ---- places ----

    int Count() const { return static_cast<int>(cities.size()); }
    Vector3 CityPlace(int city) const;
    Vector3 CampPlace(int city, int camp) const;
    // A place on the road to that city: `share` is 0 at the one before and 1 there.
    Vector3 OnRoad(int toCity, float share) const;

    // ---- looking at it ----

    // Where the place is on the picture, in metres from the first city.
    Vector2 OnMap(Vector3 place) const;
    // How many canvas units a metre takes as long as all of `width` is seen.
    float UnitsPerMetre() const;
    void LookAt(Vector2 onMap, float metresAcross);
    // Where the place is seen on the screen, in canvas units from its middle.
    Vector2 ToCanvas(Vector3 place) const;
    // Whether somebody who taps there, in pixels of the window, means what stands at that place.
    bool IsTapped(Vector2 pixel, Vector3 place, float metresAround) const;

    // ---- what changes ----

    // Cities that nobody has reached yet lie in the haze.
    void ShowCity(int city, bool isReached);
    // Shows how far the road to that city has been driven.
    void ShowRoad(int toCity, float share);
    void ShowTruck(int toCity, float share);
    // How a camp looks: whoever went there has left tracks, and where the player raids there are smoke and noise.
    // ShowCamp takes none for a place where nobody camps.
    enum class CampState { Quiet, Reached, Raided, Leaving /* for the raid: the tracks grow first */ };
    void ShowCamp(int city, int camp, Template* what, CampState state);
    // Lets trees grow around a city that is done, in that time.
    void ShowGreen(int city, float seconds);

    void Describe(Fields& fields) override;

protected:
    void OnWake() override;
    void OnStart() override {}

private:
    Vector3 At(Vector2 place) const;
    void AddLand(size_t index, Random& random);
    void AddGrounds(const City& city);

    Vector3 right, up, ahead;  // the directions of the camera
    Vector2 middle;            // the middle of what the camera sees, on the map
    float across = 110;
    std::vector<std::vector<Vector3>> roads;  // by the city that they lead to
    std::vector<Handle<SceneObject>> inScene, greens;
    std::vector<Handle<GroundMark>> driven;
    TakenGround taken, paved;
    OrderedMap<int, Handle<SceneObject>> campsInScene;
    Handle<SceneObject> truckInScene;
};

}  // namespace dawn
