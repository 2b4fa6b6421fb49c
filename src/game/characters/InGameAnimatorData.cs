namespace Velmora;

/// <summary>The parameters of the ridden horse.</summary>
public class InGameAnimatorData : AnimatorData
{
    public const string FLY_ANIMATION_TAG = "FLYING";

    public float m_TrottingThreshold = 4.5f, m_GallopingThreshold = 9;
    public float m_JumpingFrames = 23, m_LaneChangeFrames = 12;

    int m_JumpStart, m_FallStart, m_JumpLand, m_JumpHeavyLand, m_IsSliding, m_CanSlideJump, m_Collision, m_LaneChange, m_Direction, m_IsFailedRun,
        m_FlyStart, m_FlyEnd, m_Rejoice;

    public float JumpingDuration => m_JumpingFrames / DEFAULT_ANIM_FRAME_RATE;
    public float LaneChangeDuration => m_LaneChangeFrames / DEFAULT_ANIM_FRAME_RATE;

    public int JumpStartHash => Hash(ref m_JumpStart, "JumpStart");
    public int FallStartHash => Hash(ref m_FallStart, "FallStart");
    public int JumpLandHash => Hash(ref m_JumpLand, "JumpLand");
    public int JumpHeavyLandHash => Hash(ref m_JumpHeavyLand, "IsHeavyLand");
    public int IsSlidingHash => Hash(ref m_IsSliding, "IsSliding");
    public int CanSlideJumpHash => Hash(ref m_CanSlideJump, "CanSlideJump");
    public int CollisionHash => Hash(ref m_Collision, "Collision");
    public int LaneChangeHash => Hash(ref m_LaneChange, "ChangeLanes");
    public int DirectionHash => Hash(ref m_Direction, "Direction");
    public int IsFailedRunHash => Hash(ref m_IsFailedRun, "IsFailedRun");
    public int FlyStartHash => Hash(ref m_FlyStart, "FlyStart");
    public int FlyEndHash => Hash(ref m_FlyEnd, "FlyEnd");
    public int RejoiceHash => Hash(ref m_Rejoice, "Rejoice");
}
