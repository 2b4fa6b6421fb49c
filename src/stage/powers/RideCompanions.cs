using Step = Velmora.eExtraGuardianStateId;

namespace Velmora.Stage;

/// <summary>Two horses that gallop along in the side view, both beyond the rider, so that the child's own horse looks largest.</summary>
static class RideCompanions
{
    public static ExtraGuardianSpawner Make(Node scene)
    {
        var it = new Node("Companions", scene).Add<ExtraGuardianSpawner>();
        it.Node.Add<PausableParticleSystem>().m_RefreshOnPause = true;
        (it.m_ExtraGuardianLeft, it.m_ExtraGuardianRight) = (Companion(it.Node, "Left", 0, -6, 0.35f), Companion(it.Node, "Right", 0, 2.6f, 0.65f));
        (it.m_BiomeTransition, it.m_SpawnSFX) = (Sounds.Effect("Ride_Companions"), Sounds.All("Ride_Neigh"));
        return it;
    }

    // gap: the distance at which it starts to slow down; it then closes in a little more, hardly depending on the rider's speed.
    // One runs ahead and one behind, so that neither hides the other.
    static ExtraGuardianController Companion(Node parent, string name, int lane, float gap, float stride)
    {
        var root = new Node(name, parent);
        var it = root.Add<ExtraGuardianController>();
        (it.m_TargetLaneIndex, it.m_StrideOffset) = (lane, stride);
        it.m_MovementAnchor = new("MovementAnchor", root);
        it.m_InclineAnchor = new("InclineAnchor", it.m_MovementAnchor);
        it.m_CharacterAnchor = new("CharacterAnchor", it.m_InclineAnchor);
        (it.m_InclineSpeed, it.m_TurningSpeed) = (7, 5);
        it.m_CharacterAnchor.Add<HorseBounce>();

        it.m_Context = root.Add<ExtraGuardianContext>();
        var catchUp = it.m_Context.AddState<ExtraGuardianCatchUpState>(Step.CATCHUP_STATE);
        // they start where the road begins, far behind
        catchUp.m_MaxSpeedMultiplier = 30;
        catchUp.m_SpeedMultiplier = 1.1f;
        catchUp.m_DistanceToMain = gap;
        it.m_Context.AddState<ExtraGuardianMatchSpeedState>(Step.MATCHSPEED_STATE).m_TimeToAdjust = 0.4f;
        var takeOff = it.m_Context.AddState<ExtraGuardianTakeOffState>(Step.TAKEOFF_STATE);
        // so fast that it has passed the camera before the camera returns behind the rider
        takeOff.m_SpeedMultiplier = 2;
        takeOff.m_TimeToReach = 0.35f;
        return it;
    }
}
