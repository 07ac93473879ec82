<div class="cover">
    <app_c-close-close w-class="ground" ev-closePage="close"></app_c-close-close>
    <div id="panel" w-class="page" ev-switch="switch" ev-closeUnlock="autoClose">
        <div w-class="left">
            {{if it.buildStep >= 0}}
            <app_c-newbie-client-build_desk_step-build_desk_step imgIndex="{{it.buildStep}}"></app_c-newbie-client-build_desk_step-build_desk_step>
            {{end}}
            <app_c-decoration-client-infobar-infobar title="{{it.title}}" lockProcess="{{it.lockProcess}}" totalAddition="{{it.totalAddition}}"></app_c-decoration-client-infobar-infobar>
            <app_c-decoration-client-operation-operation areaPrefix="{{it.areaPrefix}}" facility="{{it.decoration[it.currentIdx]}}" singleAddition="{{it.singleAddition}}" taskTips="{{it.taskTips}}"></app_c-decoration-client-operation-operation>
        </div>
        <app_c-decoration-client-list-list decoration="{{it.decoration}}" currentIdx="{{it.currentIdx}}"></app_c-decoration-client-list-list>
    </div>
</div>
