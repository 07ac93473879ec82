{{let place = it2.layoutFlag}}
{{let button = 'zu_common-control_panel-component-button-button'}}
<div w-class="panel" isSendNextLayer="0" scroll_path="y" style="display: {{it2.displayFlag === 'none' ? 'none' : 'flex'}}; left: {{place.left}}; top: {{place.top}}; width: {{place.width}}; height: {{place.height}}; transform: translate({{it2.styleX}}px, {{it2.styleY}}px)" on-down="click(e)" on-move="move(e)" on-up="up(e)">
    <div w-class="head">
        <span w-class="rate">{{it2.rate}}</span>
        <div w-class="close" on-tap="closeCall"><span w-class="close_text">关闭</span></div>
    </div>
    <div w-class="tabs">
        {{for i, name of it2.tabs}}
        {{let isOn = i === (it.tab || 0)}}
        <div w-did="{{i}}" w-class="{{isOn ? 'tab on' : 'tab'}}" on-tap="tabCall({{i}})"><span w-class="{{isOn ? 'label on_label' : 'label'}}">{{name}}</span></div>
        {{end}}
    </div>
    {{if !it.tab && it2.entry('Performance', 0)}}
    <div w-class="content">
        <div w-class="buttons">
            {{for i of [2, 3]}}{{let entry = it2.entry('Performance', i)}}{{if entry}}<widget w-tag="{{button}}">{{entry}}</widget>{{end}}{{end}}
        </div>
        {{if it2.entry('Info', 0)}}<zu_common-control_panel-component-json_display-json_display1>{{it2.entry('Info', 0)}}</zu_common-control_panel-component-json_display-json_display1>{{end}}
        <zu_common-control_panel-component-ui_performance-ui_performance>{{it2.entry('Performance', 1)}}</zu_common-control_panel-component-ui_performance-ui_performance>
    </div>
    {{end}}
    {{if it.tab === 1}}
    <div w-class="content">
        {{if it2.entry('Rendering', 0)}}
        <widget w-tag="{{button}}">{{it2.entry('Rendering', 1)}}</widget>
        <zu_common-control_panel-component-ui_performance-ui_performance>{{it2.entry('Rendering', 0)}}</zu_common-control_panel-component-ui_performance-ui_performance>
        {{else}}
        <span w-class="nothing">无3d场景</span>
        {{end}}
    </div>
    {{end}}
</div>
