/*
 * Gives an event's difficulties as tabs and names them by localization key.
 */
namespace Zorv.Screens;

/// <summary>The difficulties that an event has.</summary>
public sealed class StageDifficultyTabController : TabController<StageDifficulty>
{
    public static string NameKey(StageDifficulty difficulty) =>
        $"Event_Difficulty_{(difficulty == StageDifficulty.None ? "List" : difficulty)}";

    public void ChangeTabKey(List<StageDifficulty> keys)
    {
        ChangeKeys(keys);
        // With fewer or more keys than tabs, no label is changed, since keys and tabs are matched
        // by position.
        for (var i = 0; i < Tabs.Length && keys.Count == Tabs.Length; i++)
            foreach (var label in Tabs[i].GetComponentsInChildren<Label>(includeInactive: true))
                label.Key = NameKey(keys[i]);
    }
}
