using Vorel.Pausing;

namespace Velmora;

/// <summary>A horse in any scene; ties its animator, hair and components together.</summary>
public partial class CharacterBehaviour : Component, ITieredOptimization, IPausable
{
    /// <summary>Path of a horse's template, built from scene and asset name: "Prefabs/Characters/InGame/LilyInGame".</summary>
    public const string RESOURCE_PATH_FORMAT = "Prefabs/Characters/{0}/{1}{0}";
    public const string MAIN_MENU_ID = "MainMenu", STABLE_ID = "Stable", IN_GAME_ID = "InGame";

    protected eCharacterId m_CharacterId = eCharacterId.LILY;
    protected CharacterData? m_CharacterData;
    protected Animator? m_Animator;
    protected CharacterHair? m_CharacterHair;
    protected bool m_EnableHairMovement = true;
    protected PausableComponent? m_PausableComponent;
    List<CharacterComponent>? m_CharacterComponents;

    public List<CharacterComponent> CharacterComponents => m_CharacterComponents ??= [.. Node.FindAll<CharacterComponent>(true)];

    public virtual void Initialize(eCharacterId characterId, CharacterData? characterData)
    {
        m_CharacterId = characterId;
        m_CharacterData = characterData;
        m_Animator = Node.Get<Animator>();
        TieredOptimizationHelper.Optimize(this);
        m_CharacterHair = Node.Get<CharacterHair>();
        m_CharacterHair?.Initialize(m_EnableHairMovement);
        foreach (var component in CharacterComponents) component.Initialize(characterId, characterData);
        m_PausableComponent = new(this);
    }

    public T? GetCharacterComponent<T>() where T : class
    {
        foreach (var component in CharacterComponents)
            if (component is T wanted) return wanted;
        return null;
    }

    /// <summary>Lets this behaviour drive another horse's components.</summary>
    public void CopyCharacterComponents(CharacterBehaviour characterBehaviour, bool replace)
    {
        if (replace) CharacterComponents.Clear();
        CharacterComponents.AddRange(characterBehaviour.CharacterComponents);
        m_Voices = characterBehaviour.m_Voices;
    }

    /// <summary>Used when templates are built; never called in the game.</summary>
    public void EditorSetup(eCharacterId characterId)
    {
        Node.Get<CharacterHair>()?.EditorSetup();
        foreach (var component in Node.FindAll<CharacterComponent>(true)) component.EditorSetup(characterId);
    }

    public void OnPause() => m_Animator?.Speed = 0;

    public void OnResume() => UpdateAnimatorSpeed();

    public virtual void UpdateAnimatorSpeed() => m_Animator?.Speed = 1;

    public virtual void HighEndOptimization() => m_EnableHairMovement = true;
    public virtual void MidEndOptimization() => m_EnableHairMovement = true;
    public virtual void LowEndOptimization() => m_EnableHairMovement = true;
    public virtual void LowEndAndroidOptimization() => LowEndOptimization();

    protected override void OnDestroyed() => m_PausableComponent?.Unregister();
}
