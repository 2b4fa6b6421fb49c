using System.Collections;
using VelMora.Extensions;
using Vorel.Sprites;
using Vorel.Types.Coroutines;
using Vorel.UI.Components;

namespace Velmora;

/// <summary>A row of hearts in the center of the screen. The first element is the rightmost.</summary>
public class PlayerHealthDisplay : UIPanel
{
    const float SPACE_BETWEEN_ELEMENTS = 15, ShowDelay = 1, ArmourDelay = 0.5f, ReplenishTime = 0.75f;

    [Stored] public PlayerHealthUIElement? m_PlayerHealthUIElement;

    readonly List<PlayerHealthUIElement> m_HeartUIElements = [];
    List<VorelSprite> m_ReplenishedHeartSprites = [];
    float armourDelay;

    /// <summary>Lost hearts fly from this node.</summary>
    public Node? Horse { get; set; }

    public void Initialize(int maxHealth, int heartEnhancementCount)
    {
        if (m_HeartUIElements.Count > 0 || m_PlayerHealthUIElement == null) return;
        Initialize();
        PlayerHealthUIElement previous = m_PlayerHealthUIElement;
        m_HeartUIElements.Add(previous);
        for (int i = 1; i < maxHealth; i++)
        {
            Node copy = Copy(m_PlayerHealthUIElement.Node, Node);
            copy.Name = m_PlayerHealthUIElement.Name;
            copy.LocalPosition = previous.Node.LocalPosition - new Vector3(previous.RendererWidth + SPACE_BETWEEN_ELEMENTS, 0, 0);
            m_HeartUIElements.Add(previous = copy.Get<PlayerHealthUIElement>()!);
        }
        for (int i = 0; i < maxHealth; i++) m_HeartUIElements[i].Initialize(i == 0 ? maxHealth == heartEnhancementCount : i >= maxHealth - heartEnhancementCount);

        var center = new Vector3((previous.RendererMin.X + m_PlayerHealthUIElement.RendererMax.X) / 2, 0, 0);
        Node.Position -= center;
        DisplayedPosition -= center;
    }

    /// <summary>Hearts and armor are lost from the right.</summary>
    public void RefreshDisplay(int currentHealth, int currentArmours)
    {
        for (int k = 0; k < m_HeartUIElements.Count; k++)
            m_HeartUIElements[m_HeartUIElements.Count - 1 - k].UpdateHeartState(k < currentHealth, k < currentArmours, Horse);
    }

    public void ShowDisplay(bool immediate)
    {
        if (immediate) Show();
        else this.StartStoppableCoroutine(ShowLater(), true);
    }

    IEnumerator ShowLater()
    {
        yield return Wait.Seconds(ShowDelay);
        Show();
    }

    /// <summary>Shows the hearts, then their armor: plate by plate, or all at once if time is short.</summary>
    public void RideIntro(bool isBrief)
    {
        armourDelay = isBrief ? 0 : ArmourDelay;
        PanelAnimationComplete -= RevealArmour;
        PanelAnimationComplete += RevealArmour;
        Show();
    }

    void RevealArmour(bool isHidden)
    {
        if (isHidden) return;
        PanelAnimationComplete -= RevealArmour;
        for (int i = 0; i < m_HeartUIElements.Count; i++) m_HeartUIElements[i].ShowArmor((m_HeartUIElements.Count - i) * armourDelay);
    }

    public void EndRideIntro()
    {
        Hide();
        foreach (PlayerHealthUIElement element in m_HeartUIElements) element.HideShine();
    }

    /// <summary>Flies bought hearts to their sockets, from the left. If there are more hearts than sockets, the rest share the last one.</summary>
    public void ReplenishHearts(List<VorelSprite> hearts)
    {
        m_ReplenishedHeartSprites = [.. hearts];
        Run(FadeExtensions.FadeVorelSprites(hearts, ReplenishTime, 0));
        for (int i = 0; i < hearts.Count; i++)
        {
            Node heart = hearts[i].Node, socket = m_HeartUIElements[Math.Max(m_HeartUIElements.Count - 1 - i, 0)].Node;
            heart.SetParent(socket);
            Tween tween = Tween.Move(heart, socket.Position with { Z = heart.Position.Z }, ReplenishTime).With(Ease.OutQuad);
            if (i == hearts.Count - 1) tween.OnComplete(OnReplenished);
        }
        if (hearts.Count == 0) OnReplenished();
    }

    void OnReplenished()
    {
        RefreshDisplay(m_ReplenishedHeartSprites.Count, 0);
        foreach (VorelSprite heart in m_ReplenishedHeartSprites)
            if (heart != null) Destroy(heart.Node);
        m_ReplenishedHeartSprites = [];
    }
}
