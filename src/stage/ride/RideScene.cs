namespace Velmora.Stage;

/// <summary>The ride: a world that grows along the road, a rider, an eye that follows, and what is told above it all.</summary>
sealed class RideScene : StageModule
{
    public override void Register(Catalogue c)
    {
        c.Shape("Shapes/Ride/Streaks", SpeedLines.Streaks);
        c.Scene("GameScene", () =>
        {
            var root = new Node("GameScene");
            var view = root.Add<GameSceneView>();
            var eye = new RideEye(root);
            var world = new RideWorld(root, eye.Camera);
            view.m_BiomeLoader = world.Biomes;
            view.m_Terrain = world.Terrain;
            view.m_Path = world.Path;
            view.m_Weather = world.Weather;
            view.m_Ambience = world.Ambience;
            view.m_Transitionner = world.Transition;
            view.m_Camera = eye.Ride;

            var signs = new Node("Signs", root);                        // all that lies flat before the picture
            var rider = new RideRider(root, signs);
            var meters = new RideMeters(signs, rider);
            var track = new RideTrack(root, rider);
            track.Trophies.m_DefaultBanner = TrophyNotice.Make(signs);
            var start = new RideStart(signs, root, rider, eye, meters);
            view.m_Player = rider.Controller;
            view.m_Sequencer = track.Sequencer;
            view.m_TrophyController = track.Trophies;
            view.m_RideIntro = start.Intro;
            view.m_SpeedBurst = start.Burst;
            view.m_LowEnergy = start.Low;
            view.m_WideScreenBars = start.Bars;
            view.m_GameScenePause = RidePause.Make(signs, rider, meters, eye);
            view.m_PathDusts = rider.Dusts;
            view.m_RepoolingLimit = new Node("RepoolingLimit", rider.Controller.Node) { LocalPosition = V(0, 0, -14) };
            eye.Bind(rider.Controller, start.Burst);
            var lessons = track.Intro.m_FTUX = RideLessons.Make(signs, rider, meters, view.m_GameScenePause, world.Weather, eye);
            FingerStars.Make(signs);
            view.m_ExtraGuardianSpawner = root.Find<OwnHorse>(inactive: true)!.m_Others = RideCompanions.Make(root);

            meters.FinishStates(rider);
            WonFlower.Make(signs, meters.PetalMeter);
            Node pause = view.m_GameScenePause.m_PauseButton.Node;          // nothing is left to be paused
            rider.State<PlayerFailedRunCheckState>().m_UIElements.Add(pause);
            rider.State<PlayerSuccessfulRunState>().m_UIElements.Add(pause);
            var voices = new Node("Voices", root).Add<GameSceneVoiceoverEventHandler>();
            voices.SubjectsList = [view, rider.Context, start.Low, .. start.Burst.States, lessons.m_Hint!, .. lessons.States];
            (world.Transition.m_UIElements, world.Transition.m_KeepMaterialUIElements, world.Transition.m_IgnoredUIElements) =
                ([meters.Root, pause], ["Gauge"], RideMeters.OwnLights);
            Ui.Finish(signs);
        });
    }
}
