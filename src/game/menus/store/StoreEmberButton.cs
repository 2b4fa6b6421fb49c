using System.Globalization;
using Engine;
using Velmora.Analytics;
using VelMora.Extensions;
using Vorel.Extensions;
using Vorel.Patterns.Observer;
using Vorel.UI.Components;

namespace Velmora;

/// Gives the embers for a horse. With too few of them nothing happens.
public class StoreEmberButton : Subject
{
    public const string SpendEmberReason = "GuardianUnlock";

    [Stored] public UIButton m_BuyButton = null!;
    [Stored] public WorldText m_EmberText = null!;
    [Stored] public Renderer? m_EmberAsset;
    int m_EmberAmount;
    string m_PackName = "";

    public UIButton EmberButton => m_BuyButton;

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
    }

    public void BuyCharacter()
    {
        if (m_PackName.Length == 0 || EmberManager.Instance.CurrentEmbers < m_EmberAmount) return;
        eCharacterId horse = m_PackName;
        string name = m_PackName.EnumToAssetName();
        StoreExtensions.PurchaseCharacterWithEmbers(horse);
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
