using Velmora.Analytics;
using Vorel.Audio.Voiceovers;
using Vorel.Flow;
using Vorel.Pausing;
using Vorel.Saving;
using Vorel.Sprites;
using Vorel.UI.Components;
using static Velmora.ActivityScrollableObject;

namespace Velmora;

/// <summary>Offers an item for sale in front of the blurred stable.</summary>
public class ItemPurchasePopupView : InGamePopupView
{
    public const string CLOSE_ACTION = "CLOSE", ACTIVITY_PARAMETER = "ACTIVITY", ITEM_GAMEOBJECT_PARAMETER = "ITEM_GAMEOBJECT", ITEM_ID_PARAMETER = "ITEM_ID",
        CHARACTER_ID_PARAMETER = "CHARACTER_ID", PRICE_PARAMETER = "PRICE", ITEM_PURCHASED = "BOUGHT_ITEM", PURCHASE_FTUX_COMPLETE = "PURCHASE_FTUX_COMPLETE";
    const float PanelScaleTime = 0.15f;

    [Stored] public Node? m_FairyGuideTapTransform, m_FairyGuideIdleTransform;
    [Stored] public Node m_BasePopupPanel = null!;
    [Stored] public UIButton m_CloseButton = null!, m_CloseBackgroundButton = null!, m_ItemPurchaseButton = null!;
    [Stored] public ItemPurchaseManager m_ItemPurchaseManager = null!;
    [Stored] public HintFairyGuideBehaviour? m_FairyGuide;
    [Stored] public EmberUIController? m_EmberController;
    [Stored] public PopupHappinessMeterController? m_HappinessMeterController;
    string m_ItemId = "", m_CharacterID = "";
    eActivity m_TheActivity = eActivity.NONE;
    bool m_InFtux, m_PurchaseComplete;
    Tween? counterTween;

    protected override string ScreenshotKey => StableItemManager.FLOW_PARAMETER_SCREENSHOT;

    protected override void OnCreated()
    {
        base.OnCreated();
        m_CloseButton.ButtonFiredResponse += ClosePopup;
        m_CloseBackgroundButton.ButtonFiredResponse += ClosePopup;
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        m_CloseButton.ButtonFiredResponse -= ClosePopup;
        m_CloseBackgroundButton.ButtonFiredResponse -= ClosePopup;
        m_ItemPurchaseButton.ButtonFiredResponse -= OnItemPurchaseButtonTapped;
    }

    public override void OnViewLoaded(FlowParameters? parameters)
    {
        base.OnViewLoaded(parameters);
        m_HappinessMeterController?.Node.Active = false;
        if (GetParameter(ACTIVITY_PARAMETER) is eActivity activity) m_TheActivity = activity;
        var item = GetParameter(ITEM_GAMEOBJECT_PARAMETER) as Node;
        if (item != null)
            foreach (var sprite in item.FindAll<VorelSprite>(includeInactive: true)) sprite.Alpha = 1;
        if (GetParameter(ITEM_ID_PARAMETER) is string id)
        {
            m_ItemId = id;
            Telemetry.Collection_LockedBox_Clicked(id);
            if (GetParameter(CHARACTER_ID_PARAMETER) is eCharacterId horse) ShowPrediction(horse);
        }
        m_ItemPurchaseManager.Initialize(m_TheActivity, item, m_ItemId, GetParameter(PRICE_PARAMETER) as int? ?? 0);
        m_BasePopupPanel.LocalScale = Vector3.Zero;
        m_ItemPurchaseButton.ButtonFiredResponse += OnItemPurchaseButtonTapped;
    }

    // Only food increases happiness.
    void ShowPrediction(eCharacterId horse)
    {
        m_CharacterID = horse;
        if (!Vorel.Types.TypeSafeEnum.TryGetCastedValue<eFoodId>(m_ItemId, out _)) return;
        float replenishValue = DataParser.GetSetting(string.Format(FoodTrayDataItem.REPLENSIH_KEY, m_ItemId), -1);
        if (replenishValue <= 0 || m_HappinessMeterController == null) return;
        m_HappinessMeterController.Node.Active = true;
        m_HappinessMeterController.Initialize(horse);
        m_HappinessMeterController.SetReplenishValue(replenishValue);
    }

    protected override void StartOpeningSequence() => BlurTexture();

    protected override void OnBlurFadeIn()
    {
        base.OnBlurFadeIn();
        Tween.Scale(m_BasePopupPanel, Vector3.One, PanelScaleTime).With(Ease.InCubic).OnComplete(() =>
        {
            if (m_FairyGuide != null && m_ItemPurchaseManager.IsAffordable && !SaveManager.Instance.Load(PURCHASE_FTUX_COMPLETE, false))
            {
                m_FairyGuide.Initialize();
                if (m_FairyGuideTapTransform != null) m_FairyGuide.SetIdlePosition(m_FairyGuideTapTransform);
                m_FairyGuide.PlayTapMeHint();
                m_InFtux = true;
            }
            base.StartOpeningSequence();
        });
    }

    void OnItemPurchaseButtonTapped()
    {
        if (!m_PurchaseComplete) m_PurchaseComplete = m_ItemPurchaseManager.PurchaseItem(m_CharacterID);
        if (!m_PurchaseComplete) Refuse();
        else ClosePopup();
    }

    // Too few embers: the popup stays open, and the counter bounces.
    void Refuse()
    {
        VelmoraAnalyticsEvents.NotEnoughEmbersPopupCount++;
        if (m_EmberController?.EmberTransForm is not { } counter || counterTween is { IsOver: false }) return;
        counterTween = Tween.Punch(counter, new(0.5f, 0.5f, 0), 0.6f, scale: true, swings: 6);
    }

    void ClosePopup()
    {
        FlowParameters parameters = [];
        if (m_PurchaseComplete) parameters[ITEM_PURCHASED] = m_ItemId;
        FlowManager.Instance.TriggerAction(CLOSE_ACTION, parameters);
    }

    protected override void StartClosingSequence()
    {
        if (m_InFtux)
        {
            SaveManager.Instance.Save(PURCHASE_FTUX_COMPLETE, true);
            m_FairyGuide!.StopHint(FadeOut, true);
        }
        else FadeOut();
    }

    void FadeOut()
    {
        Tween.Scale(m_BasePopupPanel, new(0.01f, 0.01f, 1), BLUR_TIME).With(m_PurchaseComplete ? Ease.InBack : Ease.InOutCubic)
            .OnComplete(base.StartClosingSequence);
        FadeBlurOut(null);
    }

    protected override void OnViewClosed()
    {
        PauseManager.Instance.Resume();
        StopCoroutines();
        if (m_TheActivity == eActivity.DECOR && !m_PurchaseComplete && CustomSaveManager.Instance.HasViewedRoom) VoiceoverManager.Instance.StopCurrent();
        base.OnViewClosed();
    }

    public override void LoseFocus(FlowParameters? parameters)
    {
        m_EmberController?.Node.Active = false;
        if (m_InFtux && m_FairyGuide != null)
        {
            if (m_FairyGuideIdleTransform != null) m_FairyGuide.SetFairyAtTransform(m_FairyGuideIdleTransform);
            m_FairyGuide.StopHint(null, true);
        }
        base.LoseFocus(parameters);
    }

    public override void GainFocus(FlowParameters? parameters)
    {
        if (m_EmberController != null)
        {
            m_EmberController.Node.Active = true;
            m_EmberController.UpdateEmberCounter(0);
        }
        m_ItemPurchaseManager.CalculatePrice();
        if (m_InFtux) m_FairyGuide!.PlayTapMeHint();
        base.GainFocus(parameters);
    }
}
