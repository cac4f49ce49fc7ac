using System.Numerics;
using Zorv.MinigameShooting;

namespace Zorv.Screens;

/// <summary>What the player looks at and steers with: time, street, pause, and a stick wherever a finger goes down.</summary>
public sealed class UIMinigameShooting : UIBase
{
    /// <summary>Units: what the clock needs beside the street, and how far the sign keeps from the upper edge, and above the exit.</summary>
    private const float ClockWidth = 860, SignMargin = 240, SignAbove = 210;

    [Bind] public UIJoyStick JoyStick = null!;
    [Bind] public ZorvButton Back = null!;
    [Bind] public Label TimeLabel = null!;
    [Bind] public Label SectionLabel = null!;
    [Bind] public Widget Head = null!;

    /// <summary>Points to where the street goes on, once it does.</summary>
    [Bind] public SceneObject ExitSign = null!;

    private int shownSeconds = -1;

    private static bool HasRoomBeside => (InterfaceRoot.Current!.VisibleWidth - UIManager.UprightSize.X) / 2 > ClockWidth;

    public override bool HasBGM => false;

    protected override void OnCreate()
    {
        base.OnCreate();
        Back.onClick.Add(OnClickBack);
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        JoyStick.SceneObject.SetActive(false);
        shownSeconds = -1;
        RefreshSection(MGSManager.Instance.CurSectionIndex);
        MGSManager.Instance.SectionLoaded += RefreshSection;
        ExitSign.SetActive(false);
        PlaceHead();
        UIManager.Instance.OnScreenConfigChanged -= PlaceHead;
        UIManager.Instance.OnScreenConfigChanged += PlaceHead;
    }

    /// <summary>Enemies come from the street's upper end: where the window has room beside it, nothing lies over them.</summary>
    private void PlaceHead()
    {
        var edge = HasRoomBeside ? -ClockWidth : 40;
        Head.Edges = Head.Edges with { Left = edge, Right = edge };
    }

    public override void OnClosed()
    {
        if (MGSManager.IsAlive)
            MGSManager.Instance.SectionLoaded -= RefreshSection;
        UIManager.Instance.OnScreenConfigChanged -= PlaceHead;
        JoyStick.SceneObject.SetActive(false);
        base.OnClosed();
    }

    public void RefreshSection(int curSectionIndex) => SectionLabel.Text = UIService.SetMiniGameShootingSectionName(curSectionIndex + 1);

    public void OnClickBack() => MGSManager.Instance.OpenPause();

    public override void OnAndroidBackButton() => OnClickBack();

    protected override void Update()
    {
        var run = MGSManager.Instance;
        if ((int)run.LeftTime != shownSeconds)
        {
            shownSeconds = (int)run.LeftTime;
            TimeLabel.Text = ShootingLooks.Clock(run.LeftTime);
        }
        ShowExit(run.CurSection);
        if (!InputWrapper.GetTouchDown() && !InputWrapper.IsPressed())
            JoyStick.SceneObject.SetActive(false);
        if (run.IsPause || run.IsEnded || !InputWrapper.GetTouchDown() || !UIManager.CanInputLayer.CanInput)
            return;
        var finger = InputWrapper.GetInputPosition();
        if (InterfaceInput.Find(new Vector2(finger.X, finger.Y)) == null)
            JoyStick.Begin(new Vector2(finger.X, finger.Y));
    }

    /// <summary>Over the exit, or at the upper edge while that lies beyond it.</summary>
    private void ShowExit(Section? street)
    {
        var exit = street?.EndPoints is { Count: > 0 } exits && exits[exits.Count / 2] is { Activated: true } open ? open : null;
        ExitSign.SetActive(exit != null);
        if (exit == null)
            return;
        var sign = ExitSign.Transform;
        var seen = sign.Parent!.ToLocal(UIService.WorldToUIPoint(exit.Transform.Position, UIManager.Instance.CurrentCamera));
        sign.LocalPosition = new Vector3(0, Math.Min(seen.Y + SignAbove, InterfaceRoot.Current!.VisibleHeight / 2 - SignMargin), 0);
    }

    public override void SampleLoading() => RunSample.Stand();

    public override void SampleOpened()
    {
        JoyStick.Begin(new Vector2(Screen.Width / 2f, Screen.Height * 0.2f));
    }
}

/// <summary>A base where the finger went down, and a knob that follows it. While it is hidden the player stands.</summary>
public sealed class UIJoyStick : Behaviour
{
    /// <summary>How far the knob goes, as a share of the base's half width.</summary>
    private const float Reach = 0.43f;

    [Bind] public Sprite CenterStick = null!;
    [Bind] public Sprite BackGroundStick = null!;

    /// <summary>Points whither the player walks.</summary>
    [Bind] public SceneObject Deco = null!;

    private float LimitRadius => BackGroundStick.Width * 0.5f * Reach;

    public void Begin(Vector2 pixel)
    {
        Transform.Position = InterfaceRoot.ScreenToWorld(pixel);
        SceneObject.SetActive(true);
        Hold(pixel);
    }

    protected override void Update()
    {
        if (InputWrapper.IsPressed())
            Hold(new Vector2(InputWrapper.GetInputPosition().X, InputWrapper.GetInputPosition().Y));
    }

    private void Hold(Vector2 pixel)
    {
        var finger = Transform.ToLocal(InterfaceRoot.ScreenToWorld(pixel));
        var stick = MGSManager.Instance.Stick;
        stick.Steer(new Vector2(finger.X, finger.Y) / LimitRadius);
        CenterStick.Transform.LocalPosition = new Vector3(stick.AxisX, stick.AxisY, 0) * LimitRadius;
        Deco.SetActive(!stick.IsCenter);
        Deco.Transform.LocalEuler = new Vector3(0, 0, -MathF.Atan2(stick.AxisX, stick.AxisY) * 180 / MathF.PI);
    }

    protected override void OnDisable()
    {
        CenterStick.Transform.LocalPosition = default;
        Deco.SetActive(false);
        if (MGSManager.IsAlive)
            MGSManager.Instance.Stick.Steer(default);
    }
}
