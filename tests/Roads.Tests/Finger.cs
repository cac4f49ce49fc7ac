using System.Numerics;
using Zorv.Engine.Testing;

namespace Zorv.Roads.Tests;

/// <summary>What a player who follows no road can touch now, how often she did, and what she did last.</summary>
internal sealed class Finger
{
    private const int MostDeeds = 15;

    private readonly Dictionary<string, int> touched = [];
    private readonly Queue<string> deeds = [];

    public static string Open => string.Join(", ", UIManager.Instance.OpenUIList.Select(static screen => screen.Name));

    /// <summary>The game is not to end here.</summary>
    public static bool IsAskedToQuit =>
        UIManager.Instance.GetOpened<UIPopup_System>()?.Read("MessageLabels[0]") == Label.Localize("Popup_Quit_Application");

    public string Deeds => string.Join(" | ", deeds);

    public static (string Name, Vector2 Pixel)[] InReach => [.. UIManager.Instance.screenRoot.GetComponentsInChildren<TouchArea>()
        .Select(static area => (Area: area, Pixel: InterfaceRoot.WorldToScreen(area.Transform.ToWorld(new(area.LocalBox.Center, 0)))))
        .Where(static place => place.Area.Enabled && InterfaceInput.Find(place.Pixel) == place.Area.SceneObject)
        .Select(static place => (NameOf(place.Area), place.Pixel))];

    private static string NameOf(TouchArea area) =>
        $"{area.SceneObject.GetComponentInParent<UIBase>()?.Name}.{area.Transform.Parent?.Name}.{area.Name}";

    public int CountOf(string place) => touched.GetValueOrDefault(place);

    public void Count(string place)
    {
        touched[place] = CountOf(place) + 1;
        Note(place);
    }

    /// <summary>Rows are called the same: the one that was touched is known by its place, too.</summary>
    public void Touch((string Name, Vector2 Pixel) place)
    {
        Count(place.Name);
        touched[$"{place}"] = 1;
        Room.Touch(place.Pixel);
    }

    public void Note(string deed)
    {
        deeds.Enqueue(deed);
        if (deeds.Count > MostDeeds)
            deeds.Dequeue();
    }

    public void GoBack(Player player)
    {
        Note("back");
        Input.ReportKey(Key.Back);
        player.Rest();
    }

    public void Forget()
    {
        touched.Clear();
        deeds.Clear();
    }
}
