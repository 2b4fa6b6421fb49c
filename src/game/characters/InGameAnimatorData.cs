namespace Velmora;

/// <summary>Animator parameters of the ridden horse.</summary>
public class InGameAnimatorData : AnimatorData
{
    public const string FLY_ANIMATION_TAG = "FLYING";

    public float m_TrottingThreshold = 4.5f, m_GallopingThreshold = 9;
    public float m_JumpingFrames = 23, m_LaneChangeFrames = 12;

    int jumpStart, fallStart, jumpLand, jumpHeavyLand, m_IsSliding, canSlideJump, collision, laneChange, m_Direction, isFailedRun,
        flyStart, flyEnd, rejoice;

    public float JumpingDuration => m_JumpingFrames / DEFAULT_ANIM_FRAME_RATE;
    public float LaneChangeDuration => m_LaneChangeFrames / DEFAULT_ANIM_FRAME_RATE;

    public int JumpStartHash => Hash(ref jumpStart, "JumpStart");
    public int FallStartHash => Hash(ref fallStart, "FallStart");
    public int JumpLandHash => Hash(ref jumpLand, "JumpLand");
    public int JumpHeavyLandHash => Hash(ref jumpHeavyLand, "IsHeavyLand");
    public int IsSlidingHash => Hash(ref m_IsSliding, "IsSliding");
    public int CanSlideJumpHash => Hash(ref canSlideJump, "CanSlideJump");
    public int CollisionHash => Hash(ref collision, "Collision");
    public int LaneChangeHash => Hash(ref laneChange, "ChangeLanes");
    public int DirectionHash => Hash(ref m_Direction, "Direction");
    public int IsFailedRunHash => Hash(ref isFailedRun, "IsFailedRun");
    public int FlyStartHash => Hash(ref flyStart, "FlyStart");
    public int FlyEndHash => Hash(ref flyEnd, "FlyEnd");
    public int RejoiceHash => Hash(ref rejoice, "Rejoice");
}
