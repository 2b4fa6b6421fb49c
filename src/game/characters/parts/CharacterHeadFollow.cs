using Vorel.Cameras;

namespace Velmora;

/// <summary>Turns the head toward a target, after the animation has posed it.</summary>
public class CharacterHeadFollow : CharacterComponent
{
    public enum eHeadMovementState { FOLLOWING, NOT_FOLLOWING }

    [Stored] public Node? m_NeckAnchor;

    /// <summary>The target and the horse are drawn by different cameras, so the target's position is converted through the screen.</summary>
    [Stored] public bool m_ConvertFollowTransform = true, m_UseGuiCamera = true;
    [Stored] public float m_DisctanceInFrontOfCharacter = 1, m_FollowSnapSpeed = 5, m_UnFollowSnapSpeed = 10;
    [Stored] public string m_CharacterCameraName = "PerspectiveStableCamera";

    Node? m_LookAt;
    Camera? m_CharacterCamera, m_MainCamera;
    float m_Distance = -1, m_LerpValue;
    Vector3 m_LastLookAtPosition;
    eHeadMovementState m_CurrrentHeadState = eHeadMovementState.NOT_FOLLOWING;

    public override void Initialize(eCharacterId characterId, CharacterData? characterData)
    {
        m_CharacterCamera = CameraManager.Instance[m_CharacterCameraName];
        m_MainCamera = m_UseGuiCamera ? CameraManager.Instance.GUICamera : CameraManager.Instance.MainCamera;
        base.Initialize(characterId, characterData);
    }

    public void SetFollowTransform(Node? transform) => m_LookAt = transform;

    public void EnableHeadFollowing(bool enable) => m_CurrrentHeadState = enable ? eHeadMovementState.FOLLOWING : eHeadMovementState.NOT_FOLLOWING;

    protected override void OnLateFrame()
    {
        bool isFollowing = m_CurrrentHeadState == eHeadMovementState.FOLLOWING;
        if ((isFollowing || m_LerpValue > 0) && m_LookAt != null && m_NeckAnchor != null) MoveHead();
    }

    public void MoveHead()
    {
        if (m_NeckAnchor == null || m_LookAt == null) return;
        var neck = m_NeckAnchor.Position;
        bool isFollowing = m_CurrrentHeadState == eHeadMovementState.FOLLOWING;
        if (m_Distance < 0 && m_CharacterCamera != null) m_Distance = Vector3.Distance(m_CharacterCamera.Node.Position, neck) - m_DisctanceInFrontOfCharacter;

        var lookAt = isFollowing ? m_LookAt.Position : m_LastLookAtPosition;
        if (m_ConvertFollowTransform && m_CharacterCamera != null && m_MainCamera != null)
        {
            var viewportPosition = m_MainCamera.WorldToViewport(m_LookAt.Position);
            Vector3 cameraPosition = m_CharacterCamera.Node.Position, rayPoint = m_CharacterCamera.ViewportToWorld(viewportPosition with { Z = 1 });
            lookAt = cameraPosition + (rayPoint - cameraPosition).Normalized() * m_Distance;
        }
        var direction = (lookAt - neck).Normalized();
        m_LerpValue = Math.Clamp(m_LerpValue + Time.Delta * (isFollowing ? m_FollowSnapSpeed : -m_UnFollowSnapSpeed), 0, 1);
        float blend = m_LerpValue * m_LerpValue * (3 - 2 * m_LerpValue);
        var up = Maths.Slerp(m_NeckAnchor.Up, direction, blend);
        var forward = Maths.Slerp(m_NeckAnchor.Forward, Vector3.Cross(direction, Vector3.UnitY), blend);
        m_NeckAnchor.LookAt(neck + forward, up);
        m_LastLookAtPosition = m_LookAt.Position;
    }
}
