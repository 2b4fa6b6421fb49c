using System.Globalization;
using Velmora.Analytics;
using VelMora.Extensions;
using Vorel.Extensions;
using Vorel.Patterns.Observer;
using Vorel.UI.Components;

namespace Velmora;

/// <summary>Buys a horse for embers. With too few of them nothing is bought, and a voice says why.</summary>
public class StoreEmberButton : Subject
{
    public const string SpendEmberReason = "GuardianUnlock";

    [Stored] public UIButton m_BuyButton = null!;
    [Stored] public WorldText m_EmberText = null!;
    [Stored] public Renderer? m_EmberAsset;
    [Stored] public AdjustToCenter? m_AdjustVisuals;
    int m_EmberAmount;
    string m_PackName = "";

    public UIButton EmberButton => m_BuyButton;
    public bool IsAffordable => EmberManager.Instance.CurrentEmbers >= m_EmberAmount;

    public void Initialize(int emberAmount, eCharacterId characterId)
    {
        m_EmberAmount = emberAmount;
        AdjustVisuals();
        m_BuyButton.ButtonFiredResponse += BuyCharacter;
        m_PackName = characterId.Value;
    }

    public void AdjustVisuals()
    {
        m_EmberText.Text = m_EmberAmount.ToString(CultureInfo.InvariantCulture);
        m_AdjustVisuals?.AdjustVisuals();
    }

    public void BuyCharacter()
    {
        if (m_PackName.Length == 0) return;
        if (!IsAffordable)
        {
            VelmoraAnalyticsEvents.NotEnoughEmbersPopupCount++;
            NotifyObservers(VoiceoverEventHandler.BuildParameters(ItemPurchaseManager.TOO_DEAR_EVENT));
            return;
        }
        eCharacterId horse = m_PackName;
        if (StoreExtensions.IsCharacterEmberPackUnlocked(horse))                            // already paid
        {
            NotifyObservers(m_PackName);
            return;
        }
        string name = m_PackName.EnumToAssetName();
        StoreExtensions.PurchaseCharacterWithEmbers(horse);
        if (StableSaveManager.Instance.BrushFtuxComplete)                                   // comes clean, unless brushing is still to be learned
            foreach (var part in eBodyPartId.DIRT_PARTS) StableDataManager.Instance.IncreaseCleanliness(horse, part, 1);
        VelmoraAnalyticsEvents.SpendEmbersEvent(SpendEmberReason, m_EmberAmount, name, name);
        EmberManager.Instance.SpendEmbers(m_PackName, m_EmberAmount, 1);
        NotifyObservers(m_PackName);
    }

    protected override void OnDestroyed()
    {
        m_BuyButton.ButtonFiredResponse -= BuyCharacter;
        base.OnDestroyed();
    }
}
