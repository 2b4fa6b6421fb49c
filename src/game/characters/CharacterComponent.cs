using Vorel.Patterns.Observer;

namespace Velmora;

/// <summary>One part of a horse, such as armor, dirt or wings. Follows the horse's data.</summary>
public class CharacterComponent : Observer
{
    protected eCharacterId m_CharacterId = eCharacterId.LILY;
    protected CharacterData? m_CharacterData;

    public virtual void Initialize(eCharacterId characterId, CharacterData? characterData)
    {
        m_CharacterId = characterId;
        m_CharacterData = characterData;
        characterData?.RegisterObserver(this);
    }

    public override void OnNotify(ISubject subject, object args)
    {
        base.OnNotify(subject, args);
        if (ReferenceEquals(subject, m_CharacterData) && args is CharacterData.EVENT_DATA_UPDATED) OnDataUpdated();
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        m_CharacterData?.UnregisterObserver(this);
    }

    public virtual void Refresh() { }

    /// <summary>Used when templates are built; never called in the game.</summary>
    public virtual void EditorSetup(eCharacterId characterId) { }

    protected virtual void OnDataUpdated() { }
}
