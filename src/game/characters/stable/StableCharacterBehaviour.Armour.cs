using System.Collections;
using VelMora.Extensions;
using Vorel.Flow;
using Vorel.Patterns.Pooling.Generic;

namespace Velmora;

/// <summary>Reveals new armor in a puff of smoke.</summary>
public partial class StableCharacterBehaviour
{
    public const string REVEAL_PUFF_PATH = "Prefabs/Scenes/Stable/OnCharacterRevealPuff";

    public static readonly Dictionary<eBodyPartId, string> BODY_PART_TO_BONE = new()
    {
        [eBodyPartId.HEAD] = HEAD_ANCHOR, [eBodyPartId.BODY] = "Bip001 Spine1", [eBodyPartId.LEGS] = "Bip001 L Forearm",
    };

    readonly float REVEAL_DEPTH_OFFSET = -2;
    const float AdmireTime = 1.7f;                                                          // seconds the horse looks at its new armor

    readonly Dictionary<eBodyPartId, Node> m_RevealAnchors = [];
    readonly Queue<string> m_RevealedItemIds = new();
    readonly Queue<Action?> m_OnRevealDone = new();
    Pool<RevealPuffController?> m_RevealPuffs = null!;
    CharacterArmour? m_Armour;
    List<eArmourId> m_CurrentArmours = [];

    public List<eArmourId> CurrentArmours => m_CurrentArmours;

    void CreatePuffPool()
    {
        m_RevealPuffs = new(PuffFactory);
        foreach (var (part, bone) in BODY_PART_TO_BONE)
            if (Node.FindTransform(bone) is { } anchor) m_RevealAnchors[part] = anchor;
    }

    RevealPuffController? PuffFactory()
    {
        if (Resources.Load<Node>(REVEAL_PUFF_PATH) is not { } template) return null;
        var puff = Copy(template).Get<RevealPuffController>();
        if (puff == null) return null;
        if (FlowManager.Current?.CurrentView is { } view) puff.Node.SetParent(view.Node);
        puff.Node.SetLayer(Node.Layer, includeChildren: true);                              // else it would be drawn behind the horse
        puff.TriggerEvent += _ => OnRevealEventTriggered();
        puff.OnSystemDone += OnRevealDone;
        return puff;
    }

    void OnRevealDone(RevealPuffController puff) => m_RevealPuffs.Release(puff);

    public void OnActivityChanged(bool showArmour, bool toggleDependentMeshes)
    {
        m_Armour ??= Node.Find<CharacterArmour>(true);
        m_Armour?.FadeArmours(showArmour, ARMOUR_FADE_SPEED, toggleDependentMeshes);
    }

    public void OnItemUnlocked(string itemId, Action? onComplete)
    {
        if (eBodyPartId.DIRT_PARTS.Find(it => itemId.Contains(it.Value, StringComparison.Ordinal)) is not { } part) return;
        m_RevealedItemIds.Enqueue(itemId);
        m_OnRevealDone.Enqueue(onComplete);
        // Shows the piece at once if there is no smoke: it has been paid for.
        if (!m_RevealAnchors.TryGetValue(part, out var anchor) || m_RevealPuffs.Get() is not { } puff)
        {
            OnRevealEventTriggered();
            return;
        }
        puff.Node.Position = new Vector3(anchor.Position.X, anchor.Position.Y, Node.Position.Z + REVEAL_DEPTH_OFFSET);
        puff.Play();
    }

    void OnRevealEventTriggered()
    {
        if (m_RevealedItemIds.TryDequeue(out string? itemId))
            StableDataManager.Instance.SelectItem(itemId, ActivityScrollableObject.eActivity.ARMOR, m_CharacterId);
        if (m_OnRevealDone.TryDequeue(out var done)) done?.Invoke();
        Run(Rejoice());
    }

    IEnumerator Rejoice()
    {
        yield return Wait.Seconds(AdmireTime);
        if (isLeaving) yield break;
        Speak();
        Trigger(m_AnimatorData.Reaction02Hash);
    }

    void CheckForNewArmours()
    {
        var worn = m_CharacterData!.EquippedArmours;
        if (worn.Find(piece => !m_CurrentArmours.Contains(piece)) is { } added) OnArmourChanged(eArmourId.GetBodyPart(added));
        m_CurrentArmours = [.. worn];
    }

    void OnArmourChanged(eBodyPartId bodyPart)
    {
        int type = bodyPart == eBodyPartId.HEAD ? 1 : bodyPart == eBodyPartId.BODY ? 2 : bodyPart == eBodyPartId.LEGS ? 3 : 0;
        m_Animator?.Set(m_AnimatorData.ArmourTypeHash, type);
        Trigger(m_AnimatorData.EquipArmourHash);
    }
}
