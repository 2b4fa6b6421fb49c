using System.Collections;
using VelMora.Extensions;

namespace Velmora;

/// <summary>The hair of one horse: all its pieces and the wind that moves them.</summary>
public class CharacterHair : Component, ITieredOptimization
{
    public const string CHARACTER_CLONE_TAG = "(Clone)";
    const string SetupTag = "Setup";

    [Stored] public Vector3 m_ExternalAcceleration, m_RandomAcceleration;

    protected readonly List<CharacterHairComponent> m_HairComponents = [];
    protected readonly List<Hair> m_ClothComponents = [];

    /// <summary>Key of this horse in the hair settings file.</summary>
    public virtual string CharacterName => Node.Name.Replace(CHARACTER_CLONE_TAG, "");

    public virtual void Initialize(bool enableHairMovement)
    {
        m_HairComponents.AddRange(Node.FindAll<CharacterHairComponent>());
        m_ClothComponents.AddRange(Node.FindAll<Hair>());
        TieredOptimizationHelper.Optimize(this);
        if (!enableHairMovement) return;
        foreach (var piece in m_HairComponents) piece.Initialize();
    }

    public virtual void UpdateMovement() { }

    public void UpdateMovement(Vector3 externalAcceleration, Vector3 randomAcceleration)
    {
        foreach (var piece in m_HairComponents) (piece.Cloth.Wind, piece.Cloth.RandomWind) = (externalAcceleration, randomAcceleration);
    }

    /// <summary>Used when templates are built: gives each piece named in the file its settings.</summary>
    public virtual void EditorSetup()
    {
        foreach (DictionaryEntry entry in CharacterHairManager.LoadImmediate(CharacterName.Replace(SetupTag, "")))
        {
            if (entry.Value is not Hashtable data || Node.FindTransform(entry.Key.ToString()!, ignoreCase: true) is not { } piece
                || piece.Get<SkinRenderer>() == null)
                continue;
            var component = piece.Add<CharacterHairComponent>();
            component.Load(data, true);
            AdditionalComponentSetup(component);
        }
    }

    protected virtual void AdditionalComponentSetup(CharacterHairComponent hairComponent) { }

    public virtual void LowEndOptimization() { }
    public virtual void MidEndOptimization() { }
    public virtual void HighEndOptimization() { }

    public virtual void LowEndAndroidOptimization()
    {
        foreach (var piece in m_HairComponents) Destroy(piece);
        foreach (var cloth in m_ClothComponents) Destroy(cloth);
        m_HairComponents.Clear();
        m_ClothComponents.Clear();
    }
}
