/*
 * Lets the server and some debug switches be chosen, then opens the patch screen with that choice.
 * The screen, the list popup and its rows are joined by SelectServerMessage: a row stores its
 * server as the last one and sends the message, on which the screen shows the new name and the
 * list closes. The chosen server is kept in GameConfig and shown in serverNameLabel, whose text
 * the confirmation reads again. The switches act on GameMain at once, and the two tutorial
 * switches are also stored in GameConfig.
 */
namespace Zorv.Screens;

/// <summary>The last server has changed.</summary>
public sealed class SelectServerMessage : BaseMessage;

/// <summary>Lets a tester choose the servers and what the run skips or checks, before the patch screen starts.</summary>
public sealed class UIServerSelect : UIBase
{
    /// <summary>The group whose address is typed in.</summary>
    public const string TypedGroup = "IP";

    private const string SkipTutorial = "SkipTutorial", SkipCompulsoryTutorial = "SkipCompulsoryTutorial";

    [Bind] public ZorvButton serverSelectButton = null!;
    [Bind] public Label serverNameLabel = null!;
    [Bind] public UIServerSelectListPopup selectServerPopup = null!;
    [Bind] public ZorvButton confirmButton = null!;
    [Bind] public ZorvToggle skipTutorialCheck = null!, skipCompulsoryTutorialCheck = null!;
    [Bind(Optional = true)] public ZorvToggle? sqliteTestClear, sqliteForcelyCrash, validateData;
    [Bind] public TextInput ipInput = null!;

    /// <summary>What the settings hold for a switch.</summary>
    public int skipTutorialOn, skipTutorialOff = 1, skipCompulsoryTutorialOn, skipCompulsoryTutorialOff = 1;

    /// <summary>A login goes to a typed server in development builds only: players could be talked into typing one.</summary>
    public static bool AllowsTypedServer { get; set; } = GameMain.IsDebugBuild;

    protected override void OnCreate()
    {
        base.OnCreate();
        serverSelectButton.onClick.Add(selectServerPopup.OpenPopup);
        confirmButton.onClick.Add(OnClickConfirm);
        Follow(skipTutorialCheck, isOn =>
        {
            GameMain.SkipTutorial = isOn;
            GameConfig.Instance.Set(SkipTutorial, isOn ? skipTutorialOn : skipTutorialOff);
        });
        Follow(skipCompulsoryTutorialCheck, isOn =>
        {
            GameMain.SkipCompulsoryTutorial = isOn;
            GameConfig.Instance.Set(SkipCompulsoryTutorial, isOn ? skipCompulsoryTutorialOn : skipCompulsoryTutorialOff);
        });
        Follow(sqliteTestClear, static isOn => GameMain.UseSQLiteTestClear = isOn);
        Follow(sqliteForcelyCrash, static isOn => GameMain.UseSQLiteForcelyCrash = isOn);
        Follow(validateData, static isOn => GameMain.ValidateData = isOn);
        this.Hear<SelectServerMessage>(_ => ShowServer());
    }

    /// <summary>
    /// Joins a switch to its setting. The optional switches may be missing from the layout, and
    /// then there is nothing to join.
    /// </summary>
    private static void Follow(ZorvToggle? toggle, Action<bool> change)
    {
        if (toggle == null)
            return;
        // Its own beginning reports "off", which would overwrite the setting.
        toggle.Initialize();
        toggle.OnChanged += (_, isOn) => change(isOn);
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        ShowServer();
        // Shown as on just when the stored number equals the "on" value. With the defaults here a
        // stored 0 means on; a missing key reads as the "off" value, 1, and leaves the switch off.
        skipTutorialCheck.Value = Read(SkipTutorial, skipTutorialOff) == skipTutorialOn;
        skipCompulsoryTutorialCheck.Value = Read(SkipCompulsoryTutorial, skipCompulsoryTutorialOff) == skipCompulsoryTutorialOn;

        static long Read(string key, long usual) => GameConfig.Instance.TryGetValue(key, out long value) ? value : usual;
    }

    private void ShowServer()
    {
        serverNameLabel.Text = GameConfig.Instance.FindLastServer();
        // The address line is there just for the typed group. The label is also what
        // OnClickConfirm compares, so it must hold the bare group name without decoration.
        ipInput.SceneObject.SetActive(serverNameLabel.Text == TypedGroup);
    }

    private void OnClickConfirm()
    {
        // Any other group, or a build that doesn't allow typing, stores an empty address, so one
        // typed earlier doesn't linger.
        ServerInfoDataRepository.Instance.TypedAddress = AllowsTypedServer && serverNameLabel.Text == TypedGroup ? ipInput.Value.Trim()
            : "";
        // The patch screen may have been there before, with another server's content.
        ResourcePatcher.Instance.Initialize(AssetHost.ConnectionGroup());
        UIManager.Instance.OpenAsync<UIPatchDownload>(screen =>
        {
            // This screen closes once the next one has been opened and set up, so there is no gap
            // between the two.
            screen.Initialize(true, false, null);
            UIManager.Instance.Close(this);
        });
    }

    public override void OnAndroidBackButton()
    {
        // The list lies over the screen, so the back button closes it first; a second press goes
        // to the usual handling.
        if (selectServerPopup.SceneObject.ActiveSelf)
            selectServerPopup.Close();
        else
            base.OnAndroidBackButton();
    }

    public override void SampleOpened()
    {
        serverNameLabel.Text = TypedGroup;
        ipInput.SceneObject.SetActive(true);
    }
}

/// <summary>The servers that there are. Its rows are kept between openings.</summary>
public sealed class UIServerSelectListPopup : Behaviour
{
    [Bind] public ZorvButton closeButton = null!;
    [Bind] public ScrollView scrollView = null!;
    [Bind] public Grid grid = null!;
    [Bind] public UIServerSelectListElement listElementPrefab = null!;

    private readonly List<UIServerSelectListElement> serverButtonList = [];

    protected override void OnCreate()
    {
        closeButton.onClick.Add(Close);
        this.Hear<SelectServerMessage>(_ => Close());
    }

    public void OpenPopup()
    {
        if (SceneObject.ActiveSelf)
            return;
        // Missing data counts as an empty list and a missing group as an empty name. The typed
        // group is left out where it isn't allowed, so it can't be chosen from here.
        string[] names = [.. (ServerInfoDataRepository.Instance.Data?.ConnectionGroups ?? []).Select(static group => group?.Name ?? "")
            .Where(static name => name != UIServerSelect.TypedGroup || UIServerSelect.AllowsTypedServer)];
        // Rows are added but not removed. With 5 rows from an earlier opening and 3 names now,
        // none is created, and the loop below gives the last two an empty name, which hides them.
        while (serverButtonList.Count < names.Length)
            serverButtonList.Add(SceneObject.Instantiate(listElementPrefab, grid.Transform));
        for (var i = 0; i < serverButtonList.Count; i++)
            serverButtonList[i].Initialize(i < names.Length ? names[i] : "");
        // Without servers there is nothing to choose.
        SceneObject.SetActive(names.Length > 0);
        grid.Reposition();
        scrollView.ResetPosition();
    }

    public void Close() => SceneObject.SetActive(false);
}

/// <summary>
/// One row of the list. It reports a choice through GameConfig and a message, so it needs no
/// reference to the list or the screen.
/// </summary>
public sealed class UIServerSelectListElement : Behaviour
{
    [Bind] public Label nameLabel = null!;

    private string connectionGroupName = "";

    /// <summary>
    /// The button is looked up on the row's own object, so the prefab must carry one there.
    /// </summary>
    protected override void OnCreate() => GetComponent<ZorvButton>()!.onClick.Add(OnClickServer);

    /// <summary>Without a name the row is hidden.</summary>
    public void Initialize(string connectionGroup)
    {
        connectionGroupName = nameLabel.Text = connectionGroup;
        SceneObject.SetActive(connectionGroup != "");
    }

    public void OnClickServer()
    {
        // The order matters: the server is stored first because the next line and the screen's
        // ShowServer both read it back with FindLastServer. The message goes out last, when
        // everything that its hearers read is in place.
        GameConfig.Instance.SetLastServer(connectionGroupName);
        ManagementDataRepository.Instance.Initialize(GameConfig.Instance.FindLastServer());
        MessagingSystem.Instance.TriggerMessage(new SelectServerMessage());
    }
}
