// How something dissolves: from 0, whole, to 1, gone. What goes next glows.
#pragma float _Dissolve 0
#pragma fades _Dissolve
#pragma float _Edge_Width 0.06
#pragma color _Edge_Color ffb347

#ifdef FRAGMENT
/// at: when this pixel goes, 0 to 1.
void dissolve(float at, inout vec4 light) {
    float gone = _Dissolve * 1.02 - 0.01;
    if (at < gone)
        discard;
    if (_Dissolve > 0.0 && at < gone + _Edge_Width)
        light.rgb = mix(linear(_Edge_Color.rgb) * 5.0, light.rgb, pow((at - gone) / _Edge_Width, 2.0));
}
#endif
