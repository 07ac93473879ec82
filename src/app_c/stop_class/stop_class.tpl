<div class="cover center">
    <app_c-close-close ev-closePage="close"></app_c-close-close>
    <div id="content" w-class="content">
        <img src="{{'mod_student' + it.iconIdx}}" w-class="student" />
        <div w-class="panel" class="column">
            <div w-class="words" class="column">
                <span class="title" w-class="strike">我们要罢课</span>
                <span class="text" w-class="until">直到招聘到老师为止</span>
            </div>
            <app_c-btn-btnbg w-class="button" btnname="zybth_dismissal_yellow" txt="前往招聘" fontSize="{{54}}" fontColor="#6e210c" ev-click="recruit"></app_c-btn-btnbg>
        </div>
    </div>
</div>
