using TrophySystem;
using Velmora.Analytics;
using Vorel.Animations.Interpolation;
using Vorel.UI.Components;
using Vorel.UI.Components.Text;

namespace Velmora;

/// <summary>Banner of the trophy menu. A trophy that was won can be collected; its banner then burns away into the ember counter.</summary>
public class MenuTrophyBanner : PayoffTrophyBanner
{
    public const string TROPHY_CURRENCY_MESSAGE = "Trophy";

    [Stored] public UIButton m_CollectButton = null!;
    [Stored] public Node? m_ButtonAsset_Up, m_ButtonAsset_Down, m_Halo;
    [Stored] public Pulse? m_Pulse;
    [Stored] public TrophyCollectionCounter? m_CollectionCounter;
    [Stored] public BouncyScale m_BounceIn = null!, m_BounceOut = null!;
    [Stored] public Node m_AssetRoot = null!;
    [Stored] public RenderTextureBanner? m_CollectBanner;
    [Stored] public InterpolationEaseInOutType m_EaseType;
    [Stored] public bool m_CanPause = true;
    [Stored] public float m_Duration = 0.3f;
    [Stored] public Vector3 m_TargetScale;
    Vector3 m_InitialScale;
    Node? m_ParticleTarget;
    Action? m_OnBurnBegin, m_OnButtonFire;
    Action<MenuTrophyBanner, int>? m_OnCollectBurnEnd;

    Node? BounceItem => m_BounceOut.ItemToScale;

    public override void Initialize(Trophy trophy)
    {
        base.Initialize(trophy);
        if (trophy.IsEarned && !trophy.IsRevealed) UpdateProgressBar(0);                   // filled later, while the player watches
    }

    public void ShowCollectButtonFill()
    {
        m_CompletionRatio = 0;
        FillProgressBar();
        m_Trophy.IsRevealed = true;
    }

    protected override void OnFillComplete() => m_BounceIn.StartBounce(() => SetPulse(true));

    void SetPulse(bool isOn) => m_Pulse?.IsEnabled = isOn;

    public void SetupCollectButton(Node? particleTarget, Action? onBurnBegin, Action<MenuTrophyBanner, int>? onCollectBurnEnd, Action? onButtonFired)
    {
        bool canCollect = m_Trophy.IsEarned && !m_Trophy.IsCollected;
        m_CollectButton.Node.Active = canCollect;
        if (!canCollect) return;
        m_BounceOut.Initialize(false);
        m_InitialScale = BounceItem?.LocalScale ?? Vector3.One;
        if (!m_Trophy.IsRevealed)
        {
            foreach (var text in m_BounceIn.ItemToScale?.FindAll<LocalizedText>(includeInactive: true) ?? []) text.RefreshText();
            m_BounceIn.Initialize(true);
        }
        else SetPulse(true);
        m_ParticleTarget = particleTarget;
        m_OnBurnBegin = onBurnBegin;
        m_OnCollectBurnEnd = onCollectBurnEnd;
        m_OnButtonFire = onButtonFired;
        m_CollectButton.ButtonFiredResponse += OnCollectFired;
        m_CollectButton.ButtonDownResponse += OnCollectDown;
        m_CollectButton.ButtonUpResponse += OnCollectUp;
        m_CollectButton.ButtonCancelResponse += OnCollectCancel;
        ToggleButtonAssets(true);
        m_CompletedText?.Active = false;
        m_Fraction.Node.Active = m_RewardAnchor.Active = false;
    }

    public void ToggleButtonAssets(bool isButtonUp)
    {
        m_ButtonAsset_Up?.Active = isButtonUp;
        m_ButtonAsset_Down?.Active = !isButtonUp;
    }

    void OnCollectDown()
    {
        ToggleButtonAssets(false);
        SetPulse(false);
        if (BounceItem is { } item) item.LocalScale = m_BounceOut.StartScale;
    }

    void OnCollectUp() => ToggleButtonAssets(true);

    void OnCollectCancel()
    {
        if (m_Pulse != null)
        {
            m_Pulse.Node.LocalScale = Vector3.One;
            m_Pulse.Reset();
        }
        SetPulse(true);
        ToggleButtonAssets(true);
        if (BounceItem is { } item) item.LocalScale = m_InitialScale;
    }

    void OnCollectFired()
    {
        if (m_Trophy.IsCollected) return;                                                  // pays only once
        VelmoraAnalyticsEvents.TrophiesCollected.Add(m_Trophy);
        Telemetry.Achievement_Redeemed(m_Trophy.Id);
        VelmoraAnalyticsUserProperties.UpdateTotalAchievementsCollected();
        ToggleButtonAssets(true);
        m_CollectButton.SetEnabled(false);
        m_OnButtonFire?.Invoke();
        m_Trophy.IsCollected = true;
        if (TrophyManager.Instance.AreAllCollected) PendingMoments.Add(eMoment.Cup);
        VelmoraAnalyticsEvents.GetEmbersEvent(TROPHY_CURRENCY_MESSAGE, EmberValue, m_Trophy.LocalizationKey_Title);
        EmberManager.Instance.GiveEmbers(TROPHY_CURRENCY_MESSAGE, EmberValue);
        var button = m_CollectButton.Node;
        Tween.KillAll(button);
        Tween.Scale(button, m_TargetScale, m_Duration).OnComplete(OnButtonGone);
    }

    void OnButtonGone()
    {
        m_CollectButton.Node.Active = false;
        m_CollectionCounter?.Initialize(EmberValue);
        m_OnBurnBegin?.Invoke();
        if (m_CollectBanner == null)
        {
            OnBurned();
            return;
        }
        Tween.KillAll(m_TierIcon.Node);                                                    // the medal may still spin: its picture burns as it is now
        m_TierIcon.Node.LocalAngles = default;
        m_CollectBanner.Initialize(m_AssetRoot, m_ParticleTarget);
        m_CollectBanner.BurnOut(OnBurned);
    }

    void OnBurned()
    {
        m_AssetRoot.Active = false;                                                        // the next banner slides over it and must get the touches
        m_OnCollectBurnEnd?.Invoke(this, EmberValue);
    }
}
