/*
 * Hashes the names of animator states and parameters once, so that code can compare and pass
 * numbers instead of strings.
 */
#pragma once

#include "engine/system/Hash.h"

// The states and parameters that all figures' animators share.
namespace dawn::AnimHashes {

inline const int32_t IdleState = NameHash("Idle");
// Walking and running share the state "Move", so these two are equal and can't tell one from the
// other.
inline const int32_t WalkState = NameHash("Move");
inline const int32_t RunState = NameHash("Move");
inline const int32_t ActionState = NameHash("Action");
inline const int32_t Speed = NameHash("Speed");
inline const int32_t Fall = NameHash("Fall");
inline const int32_t Happy = NameHash("Happy");
inline const int32_t Battle = NameHash("battle");
inline const int32_t Parameter_MoveSpeed = NameHash("MoveSpeed");
inline const int32_t Parameter_Attack = NameHash("Attack");

}  // namespace dawn::AnimHashes
