/*
 * Turns a snake's path into a chain of physics bodies. TransformToRagdoll puts a bone on each
 * spline point and hinges it to the one before. From then on each bone writes its position back
 * into its point, so the drawn body follows.
 */
#include "features/puzzle/snakes/ragdoll.h"

#include "engine/core/asset_library.h"
#include "engine/physics/physics_body.h"
#include "engine/scene/template.h"
#include "features/puzzle/snakes/snake_controller.h"

void RagdollBone::eachPhysicsStep() {
    if (Computer && SplinePointIndex >= 0 && std::size_t(SplinePointIndex) < Computer->pointCount())
        Computer->point(std::size_t(SplinePointIndex), {object().position(), Size});
}

const std::vector<Ref<RagdollBone>>& SnakeRagdollExtension::TransformToRagdoll(
    SnakeController& snakeController) {
    std::vector<Ref<RagdollBone>>& bones = snakeController.RagdollBones;
    // The bones are kept on the snake. ReviveSnake empties the list, after which a new chain can
    // be built.
    if (!bones.empty()) return bones;
    snakeController.colliderContainer->active(false);
    const std::vector<SplinePoint> points = snakeController.computer->points();
    const TemplateOf<RagdollBone> prefab(AssetLibrary::load<Template>("RagdollBone"));
    for (std::size_t i = 0; i < points.size(); ++i) {
        RagdollBone& bone = prefab.instantiate(points[i].position, {}, &snakeController.object());
        if (i > 0) bone.get<PhysicsBody>()->hingeTo(*bones.back()->get<PhysicsBody>());
        bone.SplinePointIndex = std::int32_t(i);
        bone.Computer = snakeController.computer.get();
        // Kept because writing a point back replaces its size along with its position.
        bone.Size = points[i].size;
        bones.emplace_back(&bone);
    }
    return bones;
}
