namespace Velmora;

/// <summary>A companion: a complete horse that runs in its own lane.</summary>
public sealed partial class ExtraGuardianController : Component, IRunner
{
    const string ROOT_TRANSFORM_NAME = "Root";
    const float LaneOffsetScale = 1.35f;                   // keeps to the edge of the road, as the rider may enter its lane while it passes

    [Stored] public int m_TargetLaneIndex;
    [Stored] public float m_StrideOffset;                  // lead of its gait over the others', 0 to 1
    [Stored] public Node m_MovementAnchor = null!, m_InclineAnchor = null!, m_CharacterAnchor = null!;
    [Stored] public ExtraGuardianContext m_Context = null!;

    InGameCharacterBehaviour? m_Behaviour;
    Node? m_RootTransform;
    KinematicBody? m_Rigibody;

    public bool IsInMatchingState => m_Context.IsInMatchingState;

    protected override void OnCreated() => m_Rigibody = Node.Find<KinematicBody>(true);

    public void Initialize(eCharacterId characterId, CharacterData characterData)
    {
        if (m_Behaviour != null) Destroy(m_Behaviour.Node);
        m_Behaviour = null;
        BuildCharacter(characterId, characterData);
        ToggleGuardian(false);
        if (m_ShadowAlphaDict.TryGetValue(FrameUpdateVariables.CurrentBiomeId, out var alpha)) m_ShadowAlpha = alpha;
        m_Context.Initialize(HideExtraGuardian);
    }

    void BuildCharacter(eCharacterId characterId, CharacterData characterData)
    {
        m_Behaviour = InGameCharacterBehaviour.Create(characterId, characterData, m_CharacterAnchor);
        if (m_Behaviour == null) return;
        m_Rigibody = m_Behaviour.Node.Find<KinematicBody>(true);
        m_RootTransform = null;
        VelMora.Extensions.TransformExtensions.FindTransformContainingName(ROOT_TRANSFORM_NAME, m_Behaviour.Node, ref m_RootTransform);
    }

    void ToggleGuardian(bool on)
    {
        if (m_RootTransform != null) m_RootTransform.Active = on;
        if (m_Rigibody != null) m_Rigibody.DetectsContacts = on;
        if (m_ShadowRenderer != null) m_ShadowRenderer.Enabled = on;
    }

    public void StartExtraGuardian()
    {
        ToggleGuardian(true);
        if (FrameUpdateVariables.PathPoints is { Count: > 0 } path) SetInitialPosition(path[0]);
        m_Behaviour?.ShiftStride(m_StrideOffset);
        m_Context.SetCurrentState(eExtraGuardianStateId.CATCHUP_STATE);
    }

    void SetInitialPosition(Vector3 position)
    {
        Node.Position = position + PlayerController.OFFSET_FROM_PATH;
        m_MovementAnchor.LocalPosition = m_MovementAnchor.LocalPosition with { X = PathItemGenerator.GetLaneOffset(m_TargetLaneIndex) * LaneOffsetScale };
        m_TotalFallTime = leapDistance = Idle;
    }

    public void BreakAwayExtraGuardian()
    {
        if (m_Context.CurrentState != null) m_Context.SetCurrentState(eExtraGuardianStateId.TAKEOFF_STATE);
    }

    public void HideExtraGuardian() => ToggleGuardian(false);

    public void UpdateSpeed()
    {
        if (m_Behaviour != null) m_Context.UpdateContext();
    }
}
