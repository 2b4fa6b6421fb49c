namespace Velmora.Stage;

/// <summary>The ride: a world that grows along the road, a rider, a camera that follows, and the HUD on top.</summary>
sealed class RideScene : StageModule
{
    public override void Register(AssetRegistry registry)
    {
        registry.AddMesh("Shapes/Ride/Streaks", SpeedLines.MakeMesh);
        registry.AddScene("GameScene", () =>
        {
            var root = new Node("GameScene");
            var view = root.Add<GameSceneView>();
            var rig = new RideCameraRig(root);
            var world = new RideWorld(root, rig.Camera);
            view.m_BiomeLoader = world.Biomes;
            view.m_Terrain = world.Terrain;
            view.m_Path = world.Path;
            view.m_Weather = world.Weather;
            view.m_Ambience = world.Ambience;
            view.m_Transitionner = world.Transition;
            view.m_Camera = rig.RideCamera;

            var ui = new Node("Signs", root);                           // all flat elements in front of the world
            var rider = new RideRider(root, ui);
            var hud = new RideHud(ui, rider);
            var track = new RideTrack(root, rider);
            track.Trophies.m_DefaultBanner = TrophyNotice.Make(ui);
            var start = new RideStart(ui, root, rider, rig, hud);
            view.m_Player = rider.Controller;
            view.m_Sequencer = track.Sequencer;
            view.m_TrophyController = track.Trophies;
            view.m_RideIntro = start.Intro;
            view.m_SpeedBurst = start.Burst;
            view.m_LowEnergy = start.LowEnergy;
            view.m_WideScreenBars = start.Bars;
            view.m_GameScenePause = RidePause.Make(ui, rider, hud, rig);
            view.m_PathDusts = rider.DustParticles;
            view.m_RepoolingLimit = new Node("RepoolingLimit", rider.Controller.Node) { LocalPosition = V(0, 0, -14) };
            rig.Bind(rider.Controller, start.Burst);
            var lessons = track.Intro.m_FTUX = RideLessons.Make(ui, rider, hud, view.m_GameScenePause, world.Weather, rig);
            TouchSparkles.Make(ui).Duration = 1;                            // no more stars during quick swipes: they would hide the road
            view.m_ExtraGuardianSpawner = root.Find<OwnHorseMarker>(includeInactive: true)!.Others = RideCompanions.Make(root);

            hud.BindEndStates(rider);
            VictoryFlower.Make(ui, hud.PetalMeter);
            Node pause = view.m_GameScenePause.m_PauseButton.Node;          // hidden at the end, when nothing is left to pause
            rider.State<PlayerFailedRunCheckState>().m_UIElements.Add(pause);
            rider.State<PlayerSuccessfulRunState>().m_UIElements.Add(pause);
            var voices = new Node("Voices", root).Add<GameSceneVoiceoverEventHandler>();
            voices.SubjectsList = [view, rider.Context, start.LowEnergy, .. start.Burst.States, lessons.m_Hint!, .. lessons.States];
            (world.Transition.m_UIElements, world.Transition.m_KeepMaterialUIElements, world.Transition.m_IgnoredUIElements) =
                ([hud.Root, pause], ["Gauge"], RideHud.GlowingElements);
            Ui.Finish(ui);
        });
    }
}
