/*
 * Keeps the animator rows by name and finds one state within a row by a linear search.
 */
using AnimatorRow = Zorv.Tables.AnimatorData;

namespace Zorv.Data;

/// <summary>The animators of the 3D models, with their states.</summary>
public class AnimatorData : DataBase
{
    private Dictionary<string, AnimatorRow> animatorDataDictionary = [];

    protected override void LoadAllTablesFromAsset() => LoadTableFromAsset<AnimatorDataTable>();

    /// <summary>
    /// ToDictionary throws on a repeated key, so animator names must be unique.
    /// </summary>
    protected override void LoadDataFromTables() =>
        animatorDataDictionary = DataManager.GetTable<AnimatorDataTable>().Rows().ToDictionary(row => row.Name);

    public AnimatorRow GetData(string name) => animatorDataDictionary.GetValueOrDefault(name);

    public static AniStateData? GetStateData(AnimatorRow animatorData, string stateName)
    {
        // GetData returns a default row for an unknown name; it is caught here, before its state
        // list is read.
        if (animatorData.IsEmpty)
            return null;
        for (var i = 0; i < animatorData.DataListLength; i++)
            if (animatorData.DataList(i) is AniStateData state && state.StateName == stateName)
                return state;
        return null;
    }
}
