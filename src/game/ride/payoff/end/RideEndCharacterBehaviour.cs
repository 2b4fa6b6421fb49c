namespace Velmora;

/// <summary>The horse after its ride: it gallops in and rears.</summary>
public class RideEndCharacterBehaviour : CharacterBehaviour
{
    MainMenuAnimatorData m_AnimatorData = new();

    public override void Initialize(eCharacterId characterId, CharacterData? characterData)
    {
        base.Initialize(characterId, characterData);
        m_AnimatorData = new();
    }

    /// <summary>pace: 1 is a gallop, 0 stands still.</summary>
    public void MoveForward(float pace) => m_Animator?.Set(m_AnimatorData.SpeedHash, m_AnimatorData.m_NeutralGallop * pace);

    public void Stop()
    {
        if (m_Animator == null) return;
        m_Animator.Set(m_AnimatorData.RearingHash, true);
        m_Animator.Set(m_AnimatorData.SpeedHash, 0f);
    }
}
