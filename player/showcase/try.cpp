/*
 * Draws the showcase city six times with a tilted orthographic camera, prints how many
 * milliseconds each draw took, and saves the picture once at the end.
 */
#include <chrono>
#include <cstdio>
#include "engine/camera/Camera.h"
#include "engine/content/Assets.h"
#include "engine/graphics/Sprite.h"
#include "engine/base/Types.h"
#include "engine/host/Host.h"
#include "engine/scene/SceneObject.h"
#include "player/paint/WorldPainter.h"
#include "player/showcase/ShowcaseCity.h"
using namespace dawn;
int main(int argc, char** argv) {
    RegisterGraphics(Types::Get());
    Host host({.dataFolder = "/tmp/player-try"});
    Assets::Get().SetStandIn<Sprite>(Sprite::Named);
    BuildShowcaseCity();
    SceneObject& object = SceneObject::Create("camera");
    Camera& camera = object.Add<Camera>();
    // The size is the second argument, so it can only be given after a picture path.
    camera.orthographicSize = argc > 2 ? atof(argv[2]) : 42;
    object.SetRotation(Quaternion::Euler({35, 45, 0}));
    // Needs the rotation set above: it backs off 100 along the camera's own z axis, which thus
    // runs through the origin.
    object.SetPosition(object.Rotation() * Vector3{0, 0, -100});
    host.Pass(3);
    Pictures pictures;
    WorldPainter painter(pictures);
    Bitmap picture(1080, 2196);
    for (int i = 0; i < 6; ++i) {
        // Counts this thread's CPU time alone, so waiting and other threads' work don't show; 2 s
        // and 500000000 ns give 2500.
        auto now=[]{ timespec s; clock_gettime(CLOCK_THREAD_CPUTIME_ID,&s); return s.tv_sec*1e3+s.tv_nsec/1e6;}; double t=now();
        painter.Draw(camera, picture, true);
        pictures.NextFrame();
        printf("%.1f ms\n", now()-t);
        host.Pass(0.1);
    }
    SavePicture(picture, argc > 1 ? argv[1] : "/tmp/try.png");
}
