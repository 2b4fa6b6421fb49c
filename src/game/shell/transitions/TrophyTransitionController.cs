namespace Velmora;

/// <summary>The transition between main menu and trophies: a panel slides across while the cameras glide over.</summary>
public class TrophyTransitionController : BaseTransitionController
{
    public const float PANEL_POSITION_UP = 405, PANEL_POSITION_DOWN_VISIBLE = 130, PANEL_POSITION_DOWN = -205;
    public const float TIME_CAMERA_MOVE = 0.8f, TIME_FADE_IN = 0.3f, TIME_PANEL_HIDE_UP = 2.4f, TIME_PANEL_SHOW_DOWN = 0.3f, TIME_PANEL_HIDE_DOWN = 1.8f;
    public const float TIME_SPEED_UP = 5;

    [Stored] public Node? m_TransitionPanel;
    [Stored] public Renderer? m_TransitionRenderer;
    [Stored] public Color m_RendererColor = new(1, 1, 1);
    Action? m_OnUpdate;
    Vector3 m_PanelPosition;
    float m_CurrentTime, m_Speed = 1, m_CameraStartHeight;
    bool isStarted;

    public override void Initialize(eTransitionDirection direction, Action? onMoveToTarget, Action? onDone)
    {
        base.Initialize(direction, onMoveToTarget, onDone);
        bool isUp = direction == eTransitionDirection.UP;
        Node.Position = new(0, (m_StartTransform!.Position.Y - m_TargetTransform!.Position.Y) / 2, 0);
        m_UpwardScreenshotRenderer?.Enabled = !isUp;
        m_DownwardScreenshotRenderer?.Enabled = isUp;
        if (m_TransitionPanel != null) m_PanelPosition = m_TransitionPanel.LocalPosition;
        if (isUp) UpdatePanelPosition(PANEL_POSITION_UP);
        else Fade(0);
    }

    public override void StartTransition()
    {
        UpdateCameraPosition(m_StartTransform!.Position.Y);
        if (m_Cameras.Count > 0) m_CameraStartHeight = m_Cameras[0].Camera.Node.Position.Y;
        (m_CurrentTime, m_Speed, isStarted) = (0, 1, true);
        m_OnUpdate = m_Direction == eTransitionDirection.DOWN ? FadeTransitionIn : ShowTransitionPanelDown;
    }

    protected override void OnFrame()
    {
        if (!SceneIsLoaded || !isStarted) return;
        m_CurrentTime += Time.Delta * m_Speed;
        m_OnUpdate?.Invoke();
        if (m_OnUpdate is not null) return;
        isStarted = false;
        NotifyComplete();
    }

    float Ratio(float duration) => Math.Min(1, m_CurrentTime / duration);

    void FadeTransitionIn()
    {
        float ratio = Ratio(TIME_FADE_IN);
        Fade(ratio);
        if (ratio >= 1) StartMove(HideTransitionPanelUp);
    }

    void ShowTransitionPanelDown()
    {
        float ratio = Ratio(TIME_PANEL_SHOW_DOWN);
        UpdatePanelPosition(Maths.Lerp(PANEL_POSITION_UP, PANEL_POSITION_DOWN_VISIBLE, ratio));
        if (ratio >= 1) StartMove(HideTransitionPanelDown);
    }

    void StartMove(Action hidePanel)
    {
        m_CurrentTime = 0;
        m_OnUpdate = MoveCameraToTarget;
        m_OnUpdate += hidePanel;
        NotifyMoveToTarget();
    }

    void MoveCameraToTarget()
    {
        float ratio = Ratio(TIME_CAMERA_MOVE);
        UpdateCameraPosition(InterpolateValue.QuadInOut(ratio, m_TargetTransform!.Position.Y - m_CameraStartHeight, m_CameraStartHeight));
        if (ratio < 1) return;
        m_Speed = TIME_SPEED_UP;
        m_OnUpdate -= MoveCameraToTarget;
    }

    void HideTransitionPanelUp() => HidePanel(0, PANEL_POSITION_UP, TIME_PANEL_HIDE_UP, HideTransitionPanelUp);
    void HideTransitionPanelDown() => HidePanel(PANEL_POSITION_DOWN_VISIBLE, PANEL_POSITION_DOWN, TIME_PANEL_HIDE_DOWN, HideTransitionPanelDown);

    void HidePanel(float from, float to, float time, Action step)
    {
        float ratio = Ratio(time);
        UpdatePanelPosition(Maths.Lerp(from, to, ratio));
        if (ratio >= 1) m_OnUpdate -= step;
    }

    void UpdateCameraPosition(float cameraHeight) => SetCameraHeight(cameraHeight);

    void UpdatePanelPosition(float height)
    {
        m_PanelPosition.Y = height;
        m_TransitionPanel?.LocalPosition = m_PanelPosition;
    }

    void Fade(float alpha)
    {
        m_RendererColor.A = alpha;
        m_TransitionRenderer?.Material.Tint = m_RendererColor;
    }
}
