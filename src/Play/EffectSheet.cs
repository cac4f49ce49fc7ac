/*
 * Lays the common battle effects out in a grid on the harbour stage, each with a figure beside it,
 * and replays them without end. Open loads figures and effects on the spot, so the shot waits only
 * for the ground, which loads on its own. The component Again on each effect restarts it,
 * beginning a little later from one place to the next.
 */
using System.Numerics;
using Zorv.ContentBuilder;
using Zorv.Engine;

namespace Zorv.Play;

/// <summary>
/// "Effects": all effects of battles side by side on the quay, each playing again and again beside somebody for its size.
/// </summary>
internal static class EffectSheet
{
    private const int Columns = 7;
    private const float Apart = 2.6f;

    private static SceneOperation? ground;

    public static void Register() => Shots.Register("Effects", Open, static () => ground is { IsDone: true });

    private static void Open()
    {
        ground = AssetLoader.LoadScene("scenes/stage_harbour", SceneMode.Additive);
        var eye = new SceneObject("Camera") { Tag = "MainCamera" }.AddComponent<Camera>();
        eye.FieldOfView = 20;
        eye.Clear = CameraClear.Sky;
        eye.Transform.Position = new Vector3(0, 21, -22);
        eye.Transform.LookAt(new Vector3(0, 0, 4.6f));
        var number = 0;
        // Cut-ins are left out, as is anything outside the common folder; number counts only what
        // passes, so the grid has no gaps.
        foreach (var (address, _) in Effects.All.Where(static effect => effect.Address.StartsWith("Effect/Common", StringComparison.Ordinal)
            && !effect.Address.Contains("Cutin", StringComparison.Ordinal)))
        {
            // Columns are centred on x 0 and rows go back by whole division: number 0 stands at x
            // -7.8, z 0, and number 8 at x -5.2, z 2.6.
            var place = new Vector3((number % Columns - (Columns - 1) / 2f) * Apart, 0, number / Columns * Apart);
            var figure = AssetLoader.LoadNow("Character/Ren_Original").As<Template>()!.Create();
            figure.Transform.Position = place + new Vector3(-0.7f, 0, 0);
            figure.Transform.LocalEuler = new Vector3(0, 180, 0);
            var effect = AssetLoader.LoadNow(address).As<Template>()!.Create();
            // Upward effects lie just above the ground, at 0.03, unless their address names a hit;
            // the others play at 0.6.
            effect.Transform.Position = place
                + new Vector3(0, Effects.IsUpward(address) && !address.Contains("Hit", StringComparison.Ordinal) ? 0.03f : 0.6f, 0);
            effect.AddComponent<Again>().Delay = number * 0.03f;
            number++;
        }
    }

    private sealed class Again : Behaviour
    {
        private const float Period = 1.2f;

        /// <summary>
        /// The moment of the next start on the clock of Time.Now, not a length of time. Number 10
        /// begins with 0.3, and each start moves it on by Period.
        /// </summary>
        public float Delay { get; set; }

        protected override void Update()
        {
            if (Time.Now < Delay)
                return;
            Delay = Time.Now + Period;
            GetComponent<ParticleEffect>()!.Play();
        }
    }
}
